/** Reading pictures in true colours. */
#include "gfx/sprite/png.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <string_view>
#include <vector>

#include <png.h>

#include "base/log.h"
#include "base/string_func.h"
#include "files/fileio.h"
#include "files/slots.h"
#include "files/tar.h"

namespace {

std::map<std::string, bool> _has_folder; ///< for each GRF file that was asked for

constexpr size_t SIGNATURE_SIZE = 8;

/**
 * A PNG file in memory.
 *
 * The library leaves its functions with a jump when the file is broken, so everything that must be released is a
 * member.
 */
class PNGFile {
public:
	~PNGFile() { png_destroy_read_struct(&this->png, &this->info, nullptr); }

	/** Reads what stands before the pixels; false when this is no sound PNG file. */
	bool ReadHeader(FILE *file, const std::string &filename)
	{
		png_byte signature[SIGNATURE_SIZE];
		if (std::fread(signature, 1, SIGNATURE_SIZE, file) != SIGNATURE_SIZE) return false;
		if (png_sig_cmp(signature, 0, SIGNATURE_SIZE) != 0) return false;

		this->name = filename;
		this->png = png_create_read_struct(PNG_LIBPNG_VER_STRING, this, OnError, OnWarning);
		if (this->png == nullptr) return false;
		this->info = png_create_info_struct(this->png);
		if (this->info == nullptr || setjmp(png_jmpbuf(this->png)) != 0) return false;

		png_init_io(this->png, file);
		png_set_sig_bytes(this->png, SIGNATURE_SIZE);
		png_read_info(this->png, this->info);
		return true;
	}

	unsigned Width() const { return png_get_image_width(this->png, this->info); }
	unsigned Height() const { return png_get_image_height(this->png, this->info); }
	bool HasIndices() const
	{
		return png_get_bit_depth(this->png, this->info) == 8 && ColourType() == PNG_COLOR_TYPE_PALETTE;
	}
	bool HasAlpha() const { return (ColourType() & PNG_COLOR_MASK_ALPHA) != 0; }

	/** The offsets among the texts; false when there is no text at all. */
	bool GetOffsets(int16_t &x_offs, int16_t &y_offs) const
	{
		png_textp texts = nullptr;
		int count = 0;
		png_get_text(this->png, this->info, &texts, &count);
		for (int i = 0; i < count; i++) {
			const std::string_view key = texts[i].key;
			if (key != "x_offs" && key != "y_offs") continue;
			(key == "x_offs" ? x_offs : y_offs) = static_cast<int16_t>(std::strtol(texts[i].text, nullptr, 0));
		}
		return count != 0;
	}

	/** Reads all pixels, as red, green, blue and alpha, or as indices. */
	bool ReadPixels(bool indices)
	{
		this->pixels.resize(static_cast<size_t>(this->Width()) * this->Height() * (indices ? 1 : 4));
		this->rows.resize(this->Height());
		for (size_t y = 0; y < this->rows.size(); y++) {
			this->rows[y] = &this->pixels[y * this->pixels.size() / this->rows.size()];
		}
		if (setjmp(png_jmpbuf(this->png)) != 0) return false;

		if (!indices) {
			png_set_strip_16(this->png);
			png_set_expand(this->png);
			png_set_gray_to_rgb(this->png);
			png_set_add_alpha(this->png, 0xFF, PNG_FILLER_AFTER);
		}
		png_set_interlace_handling(this->png);
		png_read_update_info(this->png, this->info);
		png_read_image(this->png, this->rows.data());
		return true;
	}

	/** Reads what stands behind the pixels, as far as it is sound. */
	void ReadRest()
	{
		if (setjmp(png_jmpbuf(this->png)) == 0) png_read_end(this->png, this->info);
	}

	std::vector<png_byte> pixels;

private:
	png_byte ColourType() const { return png_get_color_type(this->png, this->info); }

	static void OnWarning(png_structp png, png_const_charp message)
	{
		const PNGFile *file = static_cast<const PNGFile *>(png_get_error_ptr(png));
		DEBUG(sprite, 0, "WARNING (libpng): %s - %s", message, file->name.c_str());
	}

	[[noreturn]] static void OnError(png_structp png, png_const_charp message)
	{
		const PNGFile *file = static_cast<const PNGFile *>(png_get_error_ptr(png));
		DEBUG(sprite, 0, "ERROR (libpng): %s - %s", message, file->name.c_str());
		png_longjmp(png, 1);
	}

	png_structp png = nullptr;
	png_infop info = nullptr;
	std::vector<png_bytep> rows;
	std::string name;
};

/**
 * Whether there may be pictures for a GRF file. Nearly always there are none, and looking for each of them in all
 * folders would take as long as loading the others.
 */
bool MayHavePictures(const std::string &grf_name)
{
	const auto [known, is_new] = _has_folder.try_emplace(grf_name, false);
	if (is_new) {
		const std::string folder = "sprites" + std::string(grf_name.starts_with('/') ? "" : "/") + grf_name;
		const auto is_picture = [](const auto &file) { return file.first.ends_with(".png"); };
		known->second = FioFindFullPath(DATA_DIR, folder).has_value() || FileExists(folder) ||
						std::ranges::any_of(_tar_filelist, is_picture);
	}
	return known->second;
}

std::string PictureName(const std::string &grf_name, size_t id, const char *kind)
{
	const char *separator = grf_name.starts_with('/') ? "" : "/";
	return str_fmt("sprites%s%s/%zu%s.png", separator, grf_name.c_str(), id, kind);
}

bool LoadImage(SpriteLoader::Sprite *sprite, const std::string &grf_name, size_t id)
{
	const std::string filename = PictureName(grf_name, id, "");
	const FileHandle handle = FioFOpenFile(filename);
	if (handle == nullptr) return false;

	PNGFile file;
	if (!file.ReadHeader(handle.get(), filename)) return false;
	if (file.Width() > UINT16_MAX || file.Height() > UINT16_MAX ||
		static_cast<uint64_t>(file.Width()) * file.Height() > SpriteLoader::MAX_PIXELS) {
		DEBUG(sprite, 0, "%s is too large (%u x %u)", filename.c_str(), file.Width(), file.Height());
		return false;
	}

	const bool has_alpha = file.HasAlpha();
	if (!file.ReadPixels(false)) return false;
	file.ReadRest();
	sprite->x_offs = sprite->y_offs = 0;
	if (!file.GetOffsets(sprite->x_offs, sprite->y_offs)) {
		DEBUG(misc, 0, "Warning: PNG Sprite '%s/%zu.png' doesn't have x_offs and y_offs; expect graphical problems",
			grf_name.c_str(), id);
	}

	sprite->width = static_cast<uint16_t>(file.Width());
	sprite->height = static_cast<uint16_t>(file.Height());
	sprite->AllocateData();
	for (size_t i = 0; i < file.pixels.size() / 4; i++) {
		const png_byte *rgba = &file.pixels[i * 4];
		sprite->data[i] = {rgba[0], rgba[1], rgba[2], has_alpha ? rgba[3] : uint8_t{0xFF}, 0};
	}
	return true;
}

/** Where the mask has an index, that index takes the place of the colour. No mask is fine, too. */
bool LoadMask(SpriteLoader::Sprite *sprite, const std::string &grf_name, size_t id)
{
	const std::string filename = PictureName(grf_name, id, "m");
	const FileHandle handle = FioFOpenFile(filename);
	if (handle == nullptr) return true;

	PNGFile file;
	if (!file.ReadHeader(handle.get(), filename)) return false;
	if (!file.HasIndices() || file.Width() != sprite->width || file.Height() != sprite->height) {
		DEBUG(misc, 0, "Ignoring mask for SpriteID %zu as it isn't a 8 bit palette image", id);
		return true;
	}

	if (!file.ReadPixels(true)) return false;
	for (size_t i = 0; i < file.pixels.size(); i++) {
		if (file.pixels[i] != 0) sprite->data[i] = {0, 0, 0, sprite->data[i].a, file.pixels[i]};
	}
	return true;
}

} // namespace

bool SpriteLoaderPNG::LoadSprite(Sprite *sprite, uint8_t file_slot, size_t file_pos, SpriteType)
{
	const std::string &grf_name = FioGetFilename(file_slot);
	return MayHavePictures(grf_name) && LoadImage(sprite, grf_name, file_pos) && LoadMask(sprite, grf_name, file_pos);
}

void SpriteLoaderPNG::ForgetFolders() { _has_folder.clear(); }
