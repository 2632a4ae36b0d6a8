/**
 * The words of the town name generators.
 *
 * The order of the words matters: a generator cuts several choices out of the same bits of a town's seed, so a word
 * meets only some words of the next list. Blanks at the ends belong to the words. Whoever sorts, moves or trims a list
 * renames the towns of every saved game.
 */
#pragma once

#include <cstdint>

/** What a Czech noun or ending is; a stem may also take any gender, or any but the neuters. */
enum CzechGender : uint8_t {
	// The six real genders, 0 to 5, are also the rows of `_name_czech_patmod`, so their order and
	// that of the rows must change together. Moving one here would give adjectives the ending of
	// another gender.
	CZG_SMASC, ///< singular
	CZG_SFEM,
	CZG_SNEUT,
	// The two plurals that follow in a row, this one and the feminine, bend adjectives alike: rows
	// 3 and 4 of `_name_czech_patmod` hold the same letters, so "Velký" becomes "Velké" for
	// "Mlýny" as for "Lázně".
	CZG_PMASC, ///< plural
	CZG_PFEM,
	// Its adjective letters are those of the feminine singular. Among the words here, the ending
	// "iska" is the one that has this gender.
	CZG_PNEUT,
	// From here on the values are for stems and say which endings may follow. They have no row in
	// `_name_czech_patmod`, which ends at 5, so an adjective must be bent by the gender of the
	// ending and not by that of the stem.
	CZG_FREE,
	// The stems with this value take endings of sort 2, and no neuter ending in
	// `_name_czech_subst_ending` has that bit. The ban starts to matter once such an ending is
	// added.
	CZG_NFREE,
};

/** How a Czech adjective is bent. */
enum CzechPattern : uint8_t {
	// The values are the columns of `_name_czech_patmod`. This column holds "í" in each row, so
	// these adjectives look the same before any noun: "Horní Brod", "Horní Hora", "Horní Mlýny".
	CZP_JARNI,
	// The last letter turns with the gender: "Velký Brod", "Velká Hora", "Velké Městečko".
	CZP_MLADY,
	// These are stored in the feminine, so the last letter to replace is "a": "Karlova" before the
	// plural "Lázně" becomes "Karlovy". The masculine singular differs by more than its last
	// letter ("Králova", "Králův"), so swapping one letter is not enough there.
	CZP_PRIVL, ///< says whose it is
};

/** An adjective fits a noun, and an ending a stem, when it has all of its `choose` bits. */
struct CzechNameAdj {
	// Picks the column of `_name_czech_patmod`; the noun's gender picks the row.
	CzechPattern pattern;
	// To be tested against the `choose` of the noun: the adjective fits if `(adj & noun) == noun`.
	// With a noun of 1, both 7 and 1 fit; with one of 5, 7 fits but 1 does not, since 1 & 5 is 1.
	uint8_t choose;
	// Stored with its ending on, and the last letter is the part that changes. In UTF-8 an
	// accented last letter such as "ý" takes two bytes but the "a" of "Králova" one, so code that
	// cuts it must go by letters and not by a fixed number of bytes.
	const char *name;
};

// One record serves three lists, and its fields read differently in each: whole nouns, stems that
// still need an ending, and the endings themselves. The gender of a finished noun comes from the
// whole noun or from the ending.
struct CzechNameSubst {
	// For a whole noun or an ending, its own gender. For a stem, a limit on the endings it may
	// get: "Kostel" is masculine singular and so takes "ec" but not "ina".
	CzechGender gender;
	// A set of bits, where one bit in common is enough: a stem of 5 takes sorts 1 and 4, so it
	// meets an ending of 6 through bit 4 but not one of 2.
	uint8_t allow; ///< sorts of ending that a stem takes, or that an ending is
	// Here all bits asked for must be there, unlike in `allow`. In a stem or a noun it is the
	// demand, in an ending what is on offer: a stem of 0 asks for nothing, one of 5 gets endings
	// of 5 or 7, and one of 2 only those of 7 among the values in use.
	uint8_t choose;
	const char *name;
};

/* clang-format off */

/* English (original) */
constexpr const char *_name_original_english_1[] = {
	"Great ", "Little ", "New ", "Fort ",
};
// "S" stands twice among the 26 entries, so an even pick lands on it twice as often as on another.
// Dropping the second one would shift "Sl", "T", "Tr" and "W" and also change the length from
// which a pick is worked out.
constexpr const char *_name_original_english_2[] = {
	"Wr", "B", "C", "Ch", "Br", "D", "Dr", "F", "Fr", "Fl", "G", "Gr", "H", "L", "M", "N", "P", "Pr", "Pl", "R", "S",
	"S", "Sl", "T", "Tr", "W",
};
// Each entry begins with a vowel, which keeps the name speakable after the consonants of the list
// before.
constexpr const char *_name_original_english_3[] = {
	"ar", "a", "e", "in", "on", "u", "un", "en",
};
// Links the first syllable to the ending: "Br", "in", "ding" and "ton" make "Brindington".
constexpr const char *_name_original_english_4[] = {
	"n", "ning", "ding", "d", "", "t", "fing",
};
// Lower case, as these close a word that is already begun. They are not all real endings: "hattan"
// is there for names such as "M", "a", "n", "hattan".
constexpr const char *_name_original_english_5[] = {
	"ville", "ham", "field", "ton", "town", "bridge", "bury", "wood", "ford", "hall", "ston", "way", "stone",
	"borough", "ley", "head", "bourne", "pool", "worth", "hill", "well", "hattan", "burg",
};
// Each entry brings its own joint, a blank or, in "-on-sea", a hyphen. Code that put a blank of
// its own in between would double the one and break the other.
constexpr const char *_name_original_english_6[] = {
	"-on-sea", " Bay", " Market", " Cross", " Bridge", " Falls", " City", " Ridge", " Springs",
};

/* French */
constexpr const char *_name_french_real[] = {
	"Agincourt", "Lille", "Dinan", "Amiens", "Cambrai", "Saint-Omer", "Compiègne", "Senlis", "Beauvais", "Soissons",
	"Bayeux", "Évreux", "Granville", "Lisieux", "Fécamp", "Vitré", "Morlaix", "Concarneau", "Guérande", "Saumur",
	"Chinon", "Blois", "Vendôme", "Loches", "Vierzon", "Nevers", "Montluçon", "Issoudun", "Épernay", "Troyes",
	"Langres", "Épinal", "Colmar", "Saverne", "Wissembourg", "Auxerre", "Beaune", "Mâcon", "Dole", "Pontarlier",
	"Annecy", "Chambéry", "Montélimar", "Roanne", "Aurillac", "Limoges", "Périgueux", "Cahors", "Figeac", "Albi",
	"Castres", "Pau", "Bayonne", "Dax", "Cognac", "Saintes", "Niort", "Béziers", "Sète", "Foix", "Collioure", "Nîmes",
	"Arles", "Orange", "Cassis", "Menton", "Briançon", "Millau", "Mende", "Bastia",
};

/* German */
constexpr const char *_name_german_real[] = {
	"Berlin", "Bonn", "Bremen", "Cannstatt", "Dürkheim", "Harzburg", "Hersfeld", "Homburg", "Kissingen", "Kreuznach",
	"Mergentheim", "Nauheim", "Oldesloe", "Pyrmont", "Reichenhall", "Schandau", "Segeberg", "Tölz", "Wimpfen",
	"Lübeck", "Ulm",
};
// First halves that already carry the binding letters of a German compound, like the "s" of
// "Friedrichs" or the "en" of "Lichten". A new word must be entered in that form, since the second
// half follows directly: "Friedrichs" and "hagen" make "Friedrichshagen".
constexpr const char *_name_german_1[] = {
	"Alb", "Als", "Ander", "Asch", "Erl", "Fisch", "Gold", "Hasel", "Adler", "Drachen", "Ebers", "Eulen", "Falken",
	"Finken", "Frauen", "Frei", "Greifen", "Grünen", "Hirsch", "Hohen", "Kaisers", "Königs", "Kron", "Lerchen",
	"Lichten", "Lilien", "Löwen", "Marien", "Raben", "Rosen", "Schwanen", "Sommer", "Sonnen", "Stern", "Winter",
	"Wolfs", "Aller", "Amper", "Eder", "Ems", "Enz", "Havel", "Iller", "Ilm", "Isar", "Jagst", "Kocher", "Lahn",
	"Lech", "Lein", "Mosel", "Neckar", "Oker", "Regen", "Rhein", "Salz", "Tauber", "Ucker", "Weser", "Wupper",
	"Nieder", "Ober", "Oster", "Süder", "Unter", "Albrechts", "Arnolds", "Bernhards", "Bruns", "Christians",
	"Dietrichs", "Eckarts", "Ferdinands", "Friedrichs", "Gerolds", "Gottfrieds", "Günters", "Hartmanns", "Heinrichs",
	"Hermanns", "Joachims", "Karls", "Konrads", "Ludwigs", "Luisen", "Otten", "Philipps", "Reinhards", "Ruprechts",
	"Siegfrieds", "Sophien", "Ulrichs", "Wilhelms",
};
// Second halves, in lower case because German writes the compound as one word.
constexpr const char *_name_german_2[] = {
	"bach", "berg", "brück", "hagen", "dorf", "burg", "furt", "rode", "heim", "feld", "au", "walde", "hausen", "stein",
	"münster", "kirchen",
};
// The blank at the end shows the place of these words: before the name, which keeps its own
// capital, as in "Neu Lichtenstein".
constexpr const char *_name_german_pre[] = {
	"Bad ", "Klein ", "Neu ",
};
// Rivers of feminine gender, as "an der" asks for; one like "Rhein", which needs "am", does not
// belong here. The words have no blank of their own, so the text put before them has to bring it.
constexpr const char *_name_german_4_an_der[] = {
	"Oder", "Spree", "Donau", "Saale", "Elbe",
};

/* English (additional) */
constexpr const char *_name_additional_english_prefix[] = {
	"Great ", "Little ", "New ", "Fort ", "St. ", "Old ",
};
// Whole words that need no linking syllable: "Oak" and "ham" make "Oakham". The three steps of the
// `1b` lists build a made-up beginning instead.
constexpr const char *_name_additional_english_1a[] = {
	"Acorn", "Alder", "Amber", "Ash", "Aspen", "Barley", "Birch", "Bracken", "Bramble", "Cedar", "Clover", "Copper",
	"Elder", "Elm", "Falcon", "Fern", "Fox", "Hawk", "Hazel", "Heather", "Heron", "Holly", "Iron", "King", "Larch",
	"Lime", "Linden", "Long", "Maple", "Oak", "Otter", "Pebble", "Raven", "Red", "Rowan", "Rush", "Sand", "Silver",
	"Stan", "Swan", "Thorn", "Willow", "Wren",
};
// Opening consonants. Unlike `_name_original_english_2`, no entry stands twice, so an even pick
// favours none of the 26.
constexpr const char *_name_additional_english_1b1[] = {
	"Wr", "C", "Ch", "M", "R", "Sc", "Sh", "St", "H", "B", "D", "Th", "S", "G", "Sw", "T", "W", "N", "Br", "Cr", "F",
	"Fr", "Gr", "L", "P", "Sp",
};
// A vowel and mostly a closing consonant, so that a first syllable is complete after this step:
// "St" and "an" make "Stan".
constexpr const char *_name_additional_english_1b2[] = {
	"ar", "an", "el", "or", "on", "in", "ol", "ay", "en", "al", "ow", "il",
};
// Further syllables for a made-up beginning: "H", "ar" and "ling" followed by "ton" make
// "Harlington".
constexpr const char *_name_additional_english_1b3a[] = {
	"ding", "", "s", "ling", "ter", "der",
};
// "wick" also stands in `_name_additional_english_2`, so these two lists can put the same ending
// side by side. "ley" is missing there, and has its place in this list alone among those of this
// generator.
constexpr const char *_name_additional_english_1b3b[] = {
	"ning", "ley", "wick",
};
// Many of these endings also stand in `_name_original_english_5`, but the lists are separate: a
// word added here leaves the names of the other English generator as they were.
constexpr const char *_name_additional_english_2[] = {
	"ville", "ton", "ham", "mouth", "ford", "field", "bridge", "head", "wood", "worth", "bourne", "by", "mere", "dale",
	"hurst", "borough", "stead", "minster", "bury", "gate", "moor", "hill", "wick", "church", "cliffe", "well", "ness",
	"croft", "thorpe", "combe", "port", "stow", "den", "low", "brook", "mill", "shaw", "haven", "burn", "beck", "land",
	"marsh", "wold", "stone", "chester", "wich", "dean", "cote", "bank", "pool", "hythe", "fleet", "stoke", "fell",
	"thwaite",
};
// Each begins with a blank, as it follows a finished name. "Magna", "Parva", "Regis" and "Abbas"
// are the Latin additions of real English places, which stand behind the name and not before it.
constexpr const char *_name_additional_english_3[] = {
	" Harbour", " Green", " Common", " Junction", " Village", " Heights", " Regis", " Park", " Valley", " Magna",
	" Spa", " Parva", " Corner", " Vale", " Sands", " Quay", " Abbas", " Peak",
};

/* Spanish */
constexpr const char *_name_spanish_real[] = {
	"Caracas", "Maracay", "Barquisimeto", "Cumaná", "Barinas", "Puerto Cabello", "Popayán", "Manizales", "Tunja",
	"Cúcuta", "Santa Marta", "Cartagena", "Ibagué", "Montería", "Pamplona", "Cuenca", "Loja", "Ambato", "Riobamba",
	"Ibarra", "Esmeraldas", "Guayaquil", "Arequipa", "Cajamarca", "Huancayo", "Ayacucho", "Tacna", "Iquitos",
	"Chiclayo", "Trujillo", "Sucre", "Potosí", "Oruro", "Tarija", "Cochabamba", "Valparaíso", "Concepción", "Temuco",
	"Valdivia", "Osorno", "Antofagasta", "Iquique", "Chillán", "Talca", "La Serena", "Punta Arenas", "Rosario",
	"Salta", "Mendoza", "Neuquén", "Bahía Blanca", "Tandil", "Ushuaia", "Río Cuarto", "Mar del Plata", "Paysandú",
	"Durazno", "Maldonado", "Tacuarembó", "Encarnación", "Villarrica", "Caacupé", "Cobán", "Quetzaltenango",
	"Santa Ana", "Comayagua", "Granada", "Matagalpa", "Estelí", "Cartago", "Puntarenas", "David", "Guanajuato",
	"Oaxaca", "Morelia", "Zacatecas", "Mazatlán", "Veracruz", "Campeche", "Tampico", "San Luis Potosí", "Cienfuegos",
	"Holguín", "Camagüey", "Santa Clara", "La Romana",
};

/* Silly */
constexpr const char *_name_silly_1[] = {
	"Binky", "Blubber", "Bagpipe", "Bathtub", "Biscuit", "Bobble", "Bonnet", "Bumbershoot", "Button", "Cabbage",
	"Cardigan", "Carrot", "Chuckle", "Clonk", "Cobweb", "Cuckoo", "Cucumber", "Custard", "Dawdle", "Dizzy", "Doodle",
	"Doughnut", "Drizzle", "Duffle", "Dumpling", "Flapjack", "Flannel", "Flipflop", "Fluster", "Galosh", "Gargle",
	"Gherkin", "Giggle", "Gnome", "Goggle", "Goose", "Gravy", "Gurgle", "Hamster", "Hedgehog", "Hiccup", "Hopscotch",
	"Hullabaloo", "Jigsaw", "Jumble", "Kazoo", "Kettle", "Lollipop", "Marmalade", "Marzipan", "Mitten", "Moo",
	"Mumble", "Mustard", "Noggin", "Oink", "Pancake", "Parsnip", "Penguin", "Pickle", "Plonk", "Pogo", "Popcorn",
	"Porridge", "Pretzel", "Pumpkin", "Pyjama", "Radish", "Rhubarb", "Scone", "Slipper", "Sneeze", "Snorkel",
	"Sprocket", "Squeaky", "Squiggle", "Teapot", "Thimble", "Topsy", "Treacle", "Trombone", "Turnip", "Umbrella",
	"Waddle", "Whisker", "Wobble", "Yodel", "Zigzag",
};
// Endings and hyphenated tails share one list, so a single pick gives one or the other:
// "Teapotbury" or "Teapot-on-Toast", not both at once.
constexpr const char *_name_silly_2[] = {
	"ton", "bury", "bottom", "wallop", "puddle", "thorpe", "minster", "mouth", "dingle", "ham", "hatch", "sock",
	"-on-Toast", "-under-Bed", "-by-Mistake",
};

/* Swedish */
constexpr const char *_name_swedish_1[] = {
	"Gamla ", "Lilla ", "Nya ", "Stora ",
};
// Whole first halves, ready for an ending: "Björk" and "holm" make "Björkholm". The lists `2a`,
// `2b` and `2c` put such a half together from sounds.
constexpr const char *_name_swedish_2[] = {
	"Alm", "Apel", "Ask", "Asp", "Björk", "Dal", "Ek", "Falk", "Fur", "Gran", "Guld", "Hassel", "Hav", "Hjort", "Kalk",
	"Korp", "Lilje", "Lind", "Ljung", "Lönne", "Malm", "Nor", "Oxel", "Ren", "Rönne", "Råg", "Sand", "Silver", "Skog",
	"Sten", "Svan", "Söder", "Tran", "Väster", "Ålder", "Älv", "Örn", "Öster",
};
// Thirteen openings stand twice, among them "B", "Sk" and "Tr": 42 entries, but 29 different ones.
// The doubles double the chance of these sounds, so the list must not be cleared of them.
constexpr const char *_name_swedish_2a[] = {
	"B", "Br", "Fr", "G", "Bj", "Gr", "H", "K", "Kr", "Bl", "L", "M", "N", "S", "Dr", "Sk", "St", "Str", "Sv", "Fl",
	"Gl", "T", "Tr", "V", "B", "Kl", "G", "H", "K", "L", "Kv", "M", "N", "S", "Sk", "Sl", "St", "T", "Tr", "V", "Tj",
	"Tv",
};
// All nine vowels of Swedish, one of which gives the made-up half its core. "å", "ä" and "ö" take
// two bytes in UTF-8, so an entry is not always one `char` long.
constexpr const char *_name_swedish_2b[] = {
	"a", "o", "u", "å", "i", "e", "y", "ä", "ö",
};
// Closes the made-up half: "St", "å" and "ll" make "Ståll", and with "berg" from the next list
// "Stållberg".
constexpr const char *_name_swedish_2c[] = {
	"lls", "ngs", "rs", "rns", "ds", "ners", "l", "n", "r", "m", "g", "d", "der", "ll", "nn", "ck", "rn", "mm", "st",
	"rr", "lle", "nde", "rne", "ge", "nge", "nne",
};
// Some endings occur with and without a linking vowel, such as "by" and "eby" or "ryd" and "aryd".
// They are entries of their own, as no other list supplies that vowel.
constexpr const char *_name_swedish_3[] = {
	"borg", "köping", "inge", "fors", "holm", "by", "aryd", "dal", "vik", "ås", "eby", "näs", "berg", "sjö", "arp",
	"hammar", "hamn", "stad", "erum", "gård", "torp", "tuna", "evad", "bro", "hult", "ryd", "ebo", "åker", "lund",
	"sund", "emåla", "strand",
};

/* Dutch */
constexpr const char *_name_dutch_1[] = {
	"Oud-", "Nieuw-", "Groot-", "Klein-", "Hoog-", "Laag-", "Oost-", "West-",
};
// Whole first halves, many with the linking "en" already on: "Eiken" and "dijk" make "Eikendijk".
// The short stems of `_name_dutch_3` get their link from `_name_dutch_4`.
constexpr const char *_name_dutch_2[] = {
	"Anker", "Appel", "Arends", "Bever", "Blauw", "Boeren", "Bloemen", "Bos", "Brede", "Breuke", "Buiten", "Dieren",
	"Distel", "Duin", "Eiken", "Elzen", "Ganzen", "Gouden", "Graven", "Groen", "Haver", "Hazen", "Heren", "Hoeven",
	"Honds", "Kaas", "Klaver", "Klokken", "Konings", "Koren", "Kraan", "Lange", "Leeuwen", "Lelie", "Linden", "Maan",
	"Meeuwen", "Mosselen", "Noorder", "Olie", "Ooievaars", "Otter", "Papen", "Prinsen", "Reiger", "Riet", "Roden",
	"Rozen", "Schapen", "Steen", "Valken", "Wilgen", "Zilver",
};
// Short stems, most of which end in two consonants and would be hard to say right before the next
// part. "Hild", "er" and "veen" make "Hilderveen".
constexpr const char *_name_dutch_3[] = {
	"Ald", "Bald", "Bern", "Brand", "Cor", "Folk", "Ger", "Harm", "Hein", "Leend", "Helm", "Hild", "Lind", "Lamb",
	"Rob", "Rein", "Sand", "Wend", "Wolf", "Wijn",
};
// Links for the short stems. The words of `_name_dutch_2` do not need them: "Eiken" with a further
// "en" would have the link twice.
constexpr const char *_name_dutch_4[] = {
	"e", "er", "el", "en", "o", "s",
};
// Endings for both kinds of first half. Singular and plural can both be there, as in "berg" and
// "bergen", and count as two entries.
constexpr const char *_name_dutch_5[] = {
	"kerk", "veen", "dijk", "rode", "bergen", "wijk", "burg", "lo", "wolde", "sloot", "huizen", "drecht", "dorp",
	"hage", "hem", "poort", "beek", "zand", "waard", "voort", "gracht", "monde", "brug", "donk", "hoven", "kapel",
	"hoek", "berg", "broek", "land", "schans", "dam", "rade", "stede", "kamp", "zijl", "woud", "sluis", "horst",
	"haven", "meer", "heide", "laar", "weerd", "horn", "schoten", "polder", "vliet", "bosch", "stein", "toren",
	"vaart", "molen", "muiden", "plas", "gouw",
};

/* Finnish */
constexpr const char *_name_finnish_real[] = {
	"Forssa", "Hamina", "Hanko", "Heinola", "Iisalmi", "Helsinki", "Turku", "Tampere", "Kajaani", "Kerava", "Kitee",
	"Kokkola", "Oulu", "Kuopio", "Lahti", "Joensuu", "Lieksa", "Lohja", "Loviisa", "Naantali", "Vaasa", "Rauma",
	"Rovaniemi", "Savonlinna", "Pieksämäki", "Raahe", "Salo", "Tornio", "Kotka", "Porvoo", "Mikkeli",
};
// Six of these nouns, such as "Järvi" and "Mäki", are also in `_name_finnish_3` in lower case, so
// both halves of a name can be the same word. The capital letter here is the only difference, so
// the lists cannot be shared.
constexpr const char *_name_finnish_1[] = {
	"Hiekka", "Haapa", "Honka", "Kuusi", "Hauki", "Hirvi", "Karhu", "Kotka", "Lumi", "Koivu", "Kallio", "Metsä",
	"Kivi", "Niemi", "Mäki", "Järvi", "Saari", "Ranta", "Pihlaja", "Leppä", "Mänty", "Joutsen", "Petäjä", "Lampi",
	"Salmi", "Suvi", "Tammi",
};
// Words for size, place, age or colour that are written together with what follows, which is why
// they have no blank at the end: "Iso" and "järvi" make "Isojärvi".
constexpr const char *_name_finnish_2[] = {
	"Ala", "Iso", "Seinä", "Uusi", "Valkea", "Keski", "Musta", "Pitkä", "Suur", "Vanha", "Ylä",
};
// Second halves that name a feature of the land, in lower case as they end a compound: "Koivu" and
// "niemi" make "Koivuniemi".
constexpr const char *_name_finnish_3[] = {
	"harju", "joki", "järvi", "kangas", "koski", "kylä", "lahti", "lampi", "linna", "mäki", "niemi", "pää", "ranta",
	"saari", "salo", "selkä", "suvanto", "vaara", "virta",
};

/* Polish */
constexpr const char *_name_polish_1_m[] = {
	"Wielki ", "Mały ", "Nowy ", "Dobry ", "Stary ", "Biały ", "Czarny ", "Suchy ", "Zielony ", "Złoty ", "Długi ",
};
// The same eleven adjectives in the same order as in the lists for `m` and `n`: entry 1 is "Mały
// ", "Mała " and "Małe ". An adjective must be added to all three at the same place, or equal
// picks no longer mean the same word.
constexpr const char *_name_polish_1_f[] = {
	"Wielka ", "Mała ", "Nowa ", "Dobra ", "Stara ", "Biała ", "Czarna ", "Sucha ", "Zielona ", "Złota ", "Długa ",
};
// To go with `_name_polish_2_n`: "Nowe " and "Miasto" make "Nowe Miasto". With a noun of another
// list the ending would be wrong.
constexpr const char *_name_polish_1_n[] = {
	"Wielkie ", "Małe ", "Nowe ", "Dobre ", "Stare ", "Białe ", "Czarne ", "Suche ", "Zielone ", "Złote ", "Długie ",
};
// Names complete in themselves. They mix genders and numbers, from "Kraków" and "Warszawa" to the
// plural "Katowice", so no one of the adjective lists would fit them all, and some, like
// "Tarnowskie Góry", already have an adjective.
constexpr const char *_name_polish_2_o[] = {
	"Warszawa", "Kraków", "Łódź", "Białystok", "Gdańsk", "Poznań", "Częstochowa", "Bydgoszcz", "Wrocław", "Katowice",
	"Olsztyn", "Rzeszów", "Szczecin", "Toruń", "Gdynia", "Siedlce", "Pabianice", "Lublin", "Kielce", "Tychy",
	"Kartuzy", "Gliwice", "Puławy", "Szamotuły", "Oborniki", "Suwałki", "Mikołajki", "Świebodzice", "Mysłowice",
	"Skierniewice", "Żory", "Tarnowskie Góry", "Zakopane", "Piekary",
};
// The list a noun stands in is the sole record of its gender. This one goes with the `m`
// adjectives on either side: "Nowy Janów", "Mińsk Mazowiecki".
constexpr const char *_name_polish_2_m[] = {
	"Klincz", "Janów", "Aleksandrów", "Sącz", "Zamość", "Bielsk", "Bór", "Las", "Czarnków", "Gaj", "Stok", "Józefów",
	"Rudnik", "Dębiec", "Kazimierz", "Tomyśl", "Lubotyń", "Konstantynów", "Dunajec", "Dąb", "Międzyrzec", "Ostrów",
	"Brzeg", "Mińsk", "Buczek", "Rogoźnik", "Piotrków", "Wiśnicz", "Szelków", "Radzyń", "Kamień", "Młyn", "Sokołów",
	"Grąd", "Potok", "Stanisławów", "Lubień", "Niedźwiedź", "Strzelin", "Korczyn", "Kraszew", "Szczebrzeszyn", "Łęg",
	"Borek", "Tomaszów", "Lasek", "Róg", "Tuszyn",
};
// The look of a noun does not settle its list: "Sól" and "Przystań" end in a consonant like many
// masculine nouns but are feminine, so they need "Nowa " and not "Nowy ".
constexpr const char *_name_polish_2_f[] = {
	"Wola", "Ruda", "Kamienica", "Góra", "Rzeczka", "Przystań", "Winnica", "Łąka", "Huta", "Kuźnica", "Skała",
	"Polana", "Leśnica", "Skawina", "Nieszawka", "Sól", "Łomnica", "Struga", "Wólka", "Podkowa", "Oława", "Lipa",
	"Kamionka", "Dąbrowa", "Brzoza", "Kępa", "Rawa", "Nysa",
};
// Neuter nouns, ending in "o" or "e", for the `n` adjectives: "Stare " and "Pole" make "Stare
// Pole".
constexpr const char *_name_polish_2_n[] = {
	"Leszno", "Krosno", "Miasto", "Błonie", "Brzezie", "Zagórze", "Piaseczno", "Kolno", "Lipno", "Siedlisko",
	"Grodzisko", "Jeziorko", "Pogórze", "Zalesie", "Kłodzko", "Jezioro", "Kutno", "Pole", "Zarzecze", "Zapole",
	"Podlesie", "Żytno", "Mielno", "Gniezno", "Zacisze", "Czarnowo", "Podgórze", "Międzylesie", "Olszewo", "Ujazdowo",
};
// Adjectives that follow the noun, again one list for each gender, with 29 entries in the same
// order. " Nowy" is also in `_name_polish_1_m`, so a name that took a word from both lists could
// hold it twice.
constexpr const char *_name_polish_3_m[] = {
	" Mazowiecki", " Górny", " Śląski", " Kościelny", " Lubelski", " Wielkopolski", " Dolny", " Pomorski",
	" Małopolski", " Kujawski", " Leśny", " Podlaski", " Opolski", " Królewski", " Warmiński", " Mazurski",
	" Szlachecki", " Łódzki", " Krajeński", " Kaszubski", " Nowy", " Podhalański", " Lubuski", " Sudecki", " Zdrój",
	" Świętokrzyski", " Beskidzki", " Klasztorny", " Bałtycki",
};
// " Zdrój" looks the same in all three lists because it is a noun and does not bend. It has to
// stay in each, at entry 24, or the words after it would move out of step.
constexpr const char *_name_polish_3_f[] = {
	" Mazowiecka", " Górna", " Śląska", " Kościelna", " Lubelska", " Wielkopolska", " Dolna", " Pomorska",
	" Małopolska", " Kujawska", " Leśna", " Podlaska", " Opolska", " Królewska", " Warmińska", " Mazurska",
	" Szlachecka", " Łódzka", " Krajeńska", " Kaszubska", " Nowa", " Podhalańska", " Lubuska", " Sudecka", " Zdrój",
	" Świętokrzyska", " Beskidzka", " Klasztorna", " Bałtycka",
};
// The neuter forms, to be kept in step with the other two lists: entry 2 is " Śląskie" beside "
// Śląski" and " Śląska".
constexpr const char *_name_polish_3_n[] = {
	" Mazowieckie", " Górne", " Śląskie", " Kościelne", " Lubelskie", " Wielkopolskie", " Dolne", " Pomorskie",
	" Małopolskie", " Kujawskie", " Leśne", " Podlaskie", " Opolskie", " Królewskie", " Warmińskie", " Mazurskie",
	" Szlacheckie", " Łódzkie", " Krajeńskie", " Kaszubskie", " Nowe", " Podhalańskie", " Lubuskie", " Sudeckie",
	" Zdrój", " Świętokrzyskie", " Beskidzkie", " Klasztorne", " Bałtyckie",
};

/* Slovak */
constexpr const char *_name_slovak_real[] = {
	"Bratislava", "Pezinok", "Modra", "Senec", "Malacky", "Stupava", "Trnava", "Hlohovec", "Piešťany", "Vrbové",
	"Sereď", "Galanta", "Šaľa", "Skalica", "Holíč", "Senica", "Myjava", "Trenčín", "Ilava", "Púchov",
	"Považská Bystrica", "Bytča", "Žilina", "Čadca", "Turzovka", "Rajec", "Bojnice", "Prievidza", "Handlová", "Nováky",
	"Topoľčany", "Nitra", "Vráble", "Zlaté Moravce", "Nové Zámky", "Šurany", "Komárno", "Kolárovo", "Štúrovo",
	"Želiezovce", "Levice", "Šahy", "Dudince", "Krupina", "Zvolen", "Detva", "Hriňová", "Sliač", "Banská Bystrica",
	"Banská Štiavnica", "Kremnica", "Nová Baňa", "Žarnovica", "Brezno", "Tisovec", "Revúca", "Lučenec", "Fiľakovo",
	"Poltár", "Rimavská Sobota", "Tornaľa", "Rožňava", "Dobšiná", "Martin", "Vrútky", "Ružomberok", "Liptovský Hrádok",
	"Dolný Kubín", "Tvrdošín", "Trstená", "Námestovo", "Svit", "Poprad", "Kežmarok", "Levoča", "Spišská Belá",
	"Stará Ľubovňa", "Podolínec", "Gelnica", "Krompachy", "Košice", "Prešov", "Sabinov", "Bardejov", "Svidník",
	"Humenné", "Snina",
};

/* Norwegian */
constexpr const char *_name_norwegian_real[] = {
	"Oslo", "Bergen", "Skien", "Moss", "Elverum", "Trondheim", "Stavanger", "Tromsø", "Horten", "Levanger", "Notodden",
	"Bodø", "Narvik", "Grimstad", "Lillesand", "Egersund", "Farsund", "Ålesund", "Kristiansand", "Flekkefjord", "Odda",
	"Sogndal", "Førde", "Drammen", "Lillehammer", "Måløy", "Volda", "Ørsta", "Stryn", "Hamar", "Molde", "Åndalsnes",
	"Sunndalsøra", "Kristiansund", "Orkanger", "Røros", "Voss", "Oppdal", "Stjørdal", "Verdal", "Rørvik", "Flåm",
	"Geilo", "Mosjøen", "Sandnessjøen", "Brønnøysund", "Fauske", "Hammerfest", "Kirkenes", "Svolvær", "Leknes",
	"Sortland", "Tønsberg", "Arendal", "Mandal", "Andenes", "Finnsnes", "Skjervøy", "Florø", "Harstad", "Vadsø",
	"Honningsvåg", "Båtsfjord", "Berlevåg", "Steinkjer", "Namsos", "Lakselv", "Kautokeino", "Rjukan", "Fagernes",
	"Halden", "Larvik", "Gol", "Hønefoss", "Jessheim", "Kongsvinger", "Kongsberg", "Gjøvik", "Tynset", "Otta",
	"Dombås", "Vinstra", "Alta", "Vardø", "Raufoss", "Drøbak", "Askim", "Mysen", "Risør", "Haugesund", "Sarpsborg",
	"Porsgrunn", "Kragerø", "Tvedestrand",
};
// First halves, some with the linking "e" already on, as in "Bjørne". Both "Aust" and "Øst" are
// there for east, since Norwegian places use either; neither is a double of the other.
constexpr const char *_name_norwegian_1[] = {
	"Alm", "Ask", "Asp", "Aust", "Bekke", "Birke", "Bjørk", "Bjørne", "Brei", "Djup", "Eike", "Elg", "Fiske", "Flat",
	"Furu", "Gauk", "Gjedde", "Gran", "Gras", "Grøn", "Gåse", "Hage", "Hassel", "Hav", "Hegge", "Heste", "Hjort",
	"Horn", "Hval", "Hvit", "Høy", "Jern", "Kald", "Kalv", "Kirke", "Klepp", "Kobber", "Kongs", "Korn", "Krok",
	"Kråke", "Kvern", "Laks", "Lang", "Lille", "Linde", "Lyng", "Løv", "Malm", "Mid", "Mølle", "Nord", "Ny", "Orre",
	"Otter", "Ravn", "Rein", "Rogn", "Rug", "Rød", "Rør", "Sand", "Selje", "Sild", "Skog", "Sol", "Sommer", "Stein",
	"Stor", "Storm", "Svane", "Svart", "Sølv", "Sør", "Torske", "Trane", "Trolla", "Tømmer", "Ulv", "Vest", "Vind",
	"Vinter", "Ørn", "Øst",
};
// Many nouns stand here twice, without and with their article, as in "dal" and "dalen" or "foss"
// and "fossen". Norwegian places use both, so "Lang" can become "Langfoss" or "Langfossen".
constexpr const char *_name_norwegian_2[] = {
	"aker", "anger", "bakken", "berg", "berget", "botn", "bru", "bu", "by", "bygd", "bø", "dal", "dalen", "fjell",
	"fjord", "fjorden", "foss", "fossen", "gard", "grend", "grunn", "hamar", "hamn", "haug", "haugen", "havn", "heia",
	"heim", "hella", "holm", "holmen", "høgda", "land", "li", "lia", "løkka", "mark", "mo", "moen", "myr", "myra",
	"nes", "neset", "os", "osen", "rud", "sand", "seter", "skar", "stad", "strand", "sund", "sundet", "tangen",
	"tjern", "tun", "tveit", "vang", "vatn", "vik", "vika", "voll", "vollen", "våg", "vågen", "øy", "ås",
};

/* Hungarian */
constexpr const char *_name_hungarian_real[] = {
	"Ajka", "Baja", "Budapest", "Cegléd", "Debrecen", "Eger", "Esztergom", "Gödöllő", "Győr", "Gyula", "Hatvan",
	"Kalocsa", "Kaposvár", "Keszthely", "Komárom", "Kőszeg", "Makó", "Miskolc", "Mohács", "Nyíregyháza", "Paks",
	"Pápa", "Pécs", "Sárvár", "Siófok", "Sopron", "Szeged", "Szentendre", "Szolnok", "Tata", "Tihany", "Tokaj", "Vác",
	"Veszprém", "Visegrád", "Zirc",
};
// The hyphen belongs to the word and joins it to a name that keeps its own capital: "Nagy-" and
// "Almahegy" make "Nagy-Almahegy".
constexpr const char *_name_hungarian_1[] = {
	"Nagy-", "Kis-", "Felső-", "Alsó-", "Új-",
};
// First halves. "Kis" is here too, without the hyphen it has in `_name_hungarian_1`: this one is
// written together with the ending, as in "Kistelek".
constexpr const char *_name_hungarian_2[] = {
	"Alma", "Bakony", "Bárány", "Bodrog", "Dió", "Duna", "Farkas", "Galamb", "Hajdú", "Holló", "Hárs", "Jász", "Kapos",
	"Kun", "Malom", "Maros", "Mátra", "Nád", "Rába", "Sajó", "Sár", "Sólyom", "Som", "Szarvas", "Tarna", "Vadász",
	"Zala", "Bükk", "Éger", "Ezüst", "Fehér", "Fekete", "Fenyő", "Fűz", "Gyöngy", "Kecske", "Kerek", "Kék", "Kis",
	"Körös", "Kőris", "Kürt", "Medve", "Meggy", "Méhész", "Nyír", "Püspök", "Révész", "Szél", "Szőlő", "Székely",
	"Tölgy", "Tündér", "Vörös",
};
// Endings written together with the word before: "Nyír" and "szeg" make "Nyírszeg". "háza" and
// "falva" already have the ending that says whose house or village it is.
constexpr const char *_name_hungarian_3[] = {
	"háza", "telek", "falva", "hely", "vár", "szeg", "halom", "hegy", "szállás", "mező", "part", "völgy", "udvar",
	"füred", "lak", "liget",
};
// Tails with the hyphen in front, so they can follow any finished name: "Nagy-", "Alma", "hegy"
// and "-puszta" make "Nagy-Almahegy-puszta" with no joint to be added.
constexpr const char *_name_hungarian_4[] = {
	"-fürdő", "-major", "-puszta", "-tanya", "-telep",
};

/* Austrian */
constexpr const char *_name_austrian_a1[] = {
	"Bad ", "Alt ", "Groß ", "Klein ", "Markt ", "Neu ",
};
// First halves in the form in which they enter a compound, as "Hohen" in "Hohenberg". A new word
// needs its linking letters here, since `_name_austrian_a3` has none.
constexpr const char *_name_austrian_a2[] = {
	"Blumen", "Drossel", "Enzian", "Adler", "Amsel", "Dorn", "Falken", "Fichten", "Ebers", "Eisen", "Erlen", "Frauen",
	"Grafen", "Gams", "Gold", "Hohen", "Greifen", "Hafner", "Hirschen", "Hirt", "Kreuz", "Kalten", "Kohl", "Lerchen",
	"Kron", "Lind", "Mühl", "Lichten", "Ochsen", "Rohr", "Rosen", "Salz", "Otters", "Schwarzen", "Stadl", "Stern",
	"Wein", "Silber", "Trauben", "Wolken", "Weiß", "Wolfs",
};
// Second halves for `_name_austrian_a2`, in lower case: "Lichten" and "egg" make "Lichtenegg".
constexpr const char *_name_austrian_a3[] = {
	"wang", "au", "bach", "berg", "brunn", "burg", "dorf", "egg", "feld", "hofen", "kirchen", "reith", "stein",
	"stetten", "tal", "zell",
};
// Names that are complete without an ending. They suit a river behind them: "Bruck", " an der "
// and "Mur" make "Bruck an der Mur".
constexpr const char *_name_austrian_a4[] = {
	"Krems", "Hallein", "Leoben", "Bruck", "Oberndorf", "Lienz", "Spittal", "Zell", "Steyr", "Tulln", "Wimpassing",
	"Zwettl",
};
// The same word, short and in full, so an even pick writes half of the names one way and half the
// other. Merging them would change the seeds' names.
constexpr const char *_name_austrian_a5[] = {
	"St. ", "Sankt ",
};
// Names of saints, to stand after "St. " or "Sankt ": "Sankt Veit". They are kept without that
// word, as it comes in two spellings.
constexpr const char *_name_austrian_a6[] = {
	"Florian", "Georgen", "Anton", "Gilgen", "Jakob", "Kathrein", "Leonhard", "Johann", "Lorenz", "Marein", "Michael",
	"Nikolai", "Martin", "Paul", "Peter", "Pankraz", "Wolfgang", "Stefan", "Ulrich", "Veit",
};
// Blanks on both sides, since this stands between two words that have none. "der" is the feminine
// form, which the rivers of the next list must suit.
constexpr const char *_name_austrian_f1[] = {
	" an der ", " ob der ",
};
// Rivers of feminine gender, to follow " an der " or " ob der ". A masculine one such as "Inn"
// would make wrong German here and stands in `_name_austrian_b2`.
constexpr const char *_name_austrian_f2[] = {
	"Donau", "Traun", "Mur", "Drau", "Enns", "Ybbs", "Alm", "Salzach", "Gail", "Raab", "Ager", "Mürz", "Aist",
};
// Mountains, passes and other masculine words, which ask for "am" in place of "an der". They must
// therefore stay apart from `_name_austrian_f2`, though both lists end a name in the same way.
constexpr const char *_name_austrian_b2[] = {
	"Dachstein", "Arlberg", "Inn", "Pyhrn", "Kulm", "Semmering", "See", "Wechsel", "Wald", "Brenner",
};

/* Romanian */
constexpr const char *_name_romanian_real[] = {
	"Alba Iulia", "Aiud", "Blaj", "Sebeș", "Arad", "Lipova", "Pitești", "Curtea de Argeș", "Bacău", "Moinești",
	"Onești", "Oradea", "Beiuș", "Salonta", "Bistrița", "Năsăud", "Beclean", "Botoșani", "Dorohoi", "Brașov", "Râșnov",
	"Făgăraș", "Predeal", "Codlea", "Brăila", "Buzău", "Râmnicu Sărat", "Reșița", "Caransebeș", "Orșova", "Călărași",
	"Oltenița", "Cluj-Napoca", "Turda", "Gherla", "Dej", "Huedin", "Constanța", "Mangalia", "Medgidia", "Cernavodă",
	"Covasna", "Târgoviște", "Pucioasa", "Craiova", "Calafat", "Băilești", "Galați", "Tecuci", "Giurgiu", "Târgu Jiu",
	"Motru", "Gheorgheni", "Toplița", "Deva", "Hunedoara", "Brad", "Orăștie", "Hațeg", "Petroșani", "Slobozia",
	"Fetești", "Iași", "Pașcani", "Baia Mare", "Borșa", "Sighetu Marmației", "Reghin", "Sighișoara", "Sovata",
	"Târgu Mureș", "Piatra Neamț", "Roman", "Slatina", "Caracal", "Corabia", "Ploiești", "Câmpina", "Sinaia", "Azuga",
	"Satu Mare", "Carei", "Zalău", "Jibou", "Sibiu", "Mediaș", "Suceava", "Rădăuți", "Vatra Dornei", "Alexandria",
	"Timișoara", "Lugoj", "Tulcea", "Vaslui",
};

/* Czech */
constexpr const char *_name_czech_real[] = {
	"Aš", "Benešov", "Beroun", "Bílina", "Blansko", "Blatná", "Boskovice", "Broumov", "Bruntál", "Břeclav", "Čáslav",
	"Česká Lípa", "Český Krumlov", "Děčín", "Domažlice", "Duchcov", "Fulnek", "Havířov", "Hlinsko", "Hodonín",
	"Horažďovice", "Humpolec", "Cheb", "Choceň", "Chomutov", "Chrudim", "Jáchymov", "Jaroměř", "Jeseník", "Jičín",
	"Jihlava", "Kadaň", "Karlovy Vary", "Karviná", "Kladno", "Klatovy", "Kolín", "Krnov", "Kroměříž", "Kutná Hora",
	"Kyjov", "Liberec", "Litoměřice", "Litomyšl", "Louny", "Mělník", "Mikulov", "Mladá Boleslav", "Most", "Náchod",
	"Nymburk", "Olomouc", "Opava", "Ostrava", "Pardubice", "Pelhřimov", "Písek", "Plzeň", "Poděbrady", "Polička",
	"Praha", "Prachatice", "Prostějov", "Přerov", "Příbram", "Rakovník", "Rokycany", "Rumburk", "Slaný", "Sokolov",
	"Strakonice", "Svitavy", "Šumperk", "Tábor", "Tachov", "Telč", "Trutnov", "Třebíč", "Třeboň", "Turnov", "Vimperk",
	"Znojmo",
};
// Adjectives with 7 suit a noun of any `choose`; those with 1, such as "Mokrý", suit nouns that
// ask for no more than bit 1. To bend "Velký" for "Hora", take row 1 (feminine singular) and
// column 1: "á", so "Velká Hora". "Králova" for "Městečko" takes row 2 and column 2: "o", so
// "Královo Městečko".
constexpr CzechNameAdj _name_czech_adj[] = {
	{CZP_JARNI, 7, "Horní"},
	{CZP_JARNI, 7, "Dolní"},
	{CZP_JARNI, 7, "Přední"},
	{CZP_JARNI, 7, "Zadní"},
	{CZP_JARNI, 7, "Prostřední"},
	{CZP_JARNI, 7, "Severní"},
	{CZP_JARNI, 7, "Jižní"},
	{CZP_JARNI, 7, "Západní"},
	{CZP_JARNI, 7, "Východní"},
	{CZP_JARNI, 7, "Lesní"},
	{CZP_JARNI, 7, "Hraniční"},
	{CZP_JARNI, 7, "Krajní"},
	{CZP_MLADY, 7, "Velký"},
	{CZP_MLADY, 7, "Malý"},
	{CZP_MLADY, 7, "Nový"},
	{CZP_MLADY, 7, "Starý"},
	{CZP_MLADY, 7, "Český"},
	{CZP_MLADY, 7, "Moravský"},
	{CZP_MLADY, 7, "Slezský"},
	{CZP_MLADY, 7, "Valašský"},
	{CZP_MLADY, 7, "Královský"},
	{CZP_MLADY, 7, "Panský"},
	{CZP_MLADY, 7, "Horský"},
	{CZP_MLADY, 7, "Vysoký"},
	{CZP_MLADY, 7, "Dlouhý"},
	{CZP_MLADY, 7, "Krásný"},
	{CZP_MLADY, 7, "Dobrý"},
	{CZP_MLADY, 7, "Bílý"},
	{CZP_MLADY, 7, "Černý"},
	{CZP_MLADY, 7, "Červený"},
	{CZP_MLADY, 7, "Zelený"},
	{CZP_MLADY, 1, "Hluboký"},
	{CZP_MLADY, 1, "Kamenný"},
	{CZP_MLADY, 1, "Mokrý"},
	{CZP_MLADY, 1, "Stříbrný"},
	{CZP_MLADY, 1, "Studený"},
	{CZP_MLADY, 1, "Suchý"},
	{CZP_MLADY, 1, "Široký"},
	{CZP_MLADY, 1, "Teplý"},
	{CZP_MLADY, 1, "Tichý"},
	{CZP_MLADY, 1, "Zlatý"},
	{CZP_MLADY, 1, "Železný"},
	{CZP_MLADY, 1, "Svatý"},
	{CZP_PRIVL, 7, "Králova"},
	{CZP_PRIVL, 7, "Císařova"},
	{CZP_PRIVL, 7, "Karlova"},
	{CZP_PRIVL, 7, "Janova"},
	{CZP_PRIVL, 7, "Jindřichova"},
};
// Nouns that stand without an ending. All ask for bit 1 alone, which each adjective in the list
// above has. The gender must be entered by hand, as the look of a word misleads: "Podolí" is
// neuter singular and "Lázně" feminine plural.
constexpr CzechNameSubst _name_czech_subst_full[] = {
	{CZG_SMASC, 7, 1, "Sedlec"},
	{CZG_SMASC, 7, 1, "Brod"},
	{CZG_SMASC, 7, 1, "Dvorec"},
	{CZG_SMASC, 7, 1, "Hradec"},
	{CZG_SMASC, 7, 1, "Hrádek"},
	{CZG_SMASC, 7, 1, "Týnec"},
	{CZG_SMASC, 7, 1, "Újezd"},
	{CZG_SFEM, 7, 1, "Hora"},
	{CZG_SFEM, 7, 1, "Bystřice"},
	{CZG_SFEM, 7, 1, "Lhota"},
	{CZG_SFEM, 7, 1, "Skála"},
	{CZG_SNEUT, 7, 1, "Městečko"},
	{CZG_SNEUT, 7, 1, "Podolí"},
	{CZG_PMASC, 7, 1, "Mlýny"},
	{CZG_PFEM, 7, 1, "Lázně"},
	{CZG_PFEM, 7, 1, "Loučky"},
};
// Stems of like rules stand together. Those with `allow` 2 can meet six endings: "ec", "ín", "ov",
// "ešov", "ice" and "ovice". Those with 5 can meet all but "ín" and "ešov". "Kostel" is bound to
// the masculine singular and to endings of sort 4, which leaves "ec", "ek", "inec" and "ov".
constexpr CzechNameSubst _name_czech_subst_stem[] = {
	{CZG_SMASC, 4, 5, "Kostel"},
	{CZG_NFREE, 2, 0, "Prach"},
	{CZG_NFREE, 2, 0, "Boh"},
	{CZG_NFREE, 2, 0, "Bor"},
	{CZG_NFREE, 2, 0, "Bud"},
	{CZG_NFREE, 2, 0, "Dobr"},
	{CZG_NFREE, 2, 0, "Drah"},
	{CZG_NFREE, 2, 0, "Hod"},
	{CZG_NFREE, 2, 0, "Host"},
	{CZG_NFREE, 2, 0, "Chot"},
	{CZG_NFREE, 2, 0, "Chval"},
	{CZG_NFREE, 2, 0, "Jar"},
	{CZG_NFREE, 2, 0, "Kunst"},
	{CZG_NFREE, 2, 0, "Lib"},
	{CZG_NFREE, 2, 0, "Lit"},
	{CZG_NFREE, 2, 0, "Lub"},
	{CZG_NFREE, 2, 0, "Mil"},
	{CZG_NFREE, 2, 0, "Mir"},
	{CZG_NFREE, 2, 0, "Pros"},
	{CZG_NFREE, 2, 0, "Rad"},
	{CZG_NFREE, 2, 0, "Rat"},
	{CZG_NFREE, 2, 0, "Těš"},
	{CZG_NFREE, 2, 0, "Vit"},
	{CZG_NFREE, 2, 0, "Vrat"},
	{CZG_NFREE, 2, 0, "Žel"},
	{CZG_FREE, 5, 0, "Lip"},
	{CZG_FREE, 5, 0, "Blat"},
	{CZG_FREE, 5, 0, "Břez"},
	{CZG_FREE, 5, 0, "Dub"},
	{CZG_FREE, 5, 0, "Hrad"},
	{CZG_FREE, 5, 0, "Chlum"},
	{CZG_FREE, 5, 0, "Javor"},
	{CZG_FREE, 5, 0, "Lom"},
	{CZG_FREE, 5, 0, "Ryb"},
	{CZG_FREE, 5, 0, "Skal"},
	{CZG_FREE, 5, 0, "Sokol"},
	{CZG_FREE, 5, 0, "Hrab"},
	{CZG_FREE, 4, 0, "Jabl"},
	{CZG_FREE, 4, 0, "Jedl"},
	{CZG_FREE, 4, 0, "Olš"},
	{CZG_FREE, 4, 0, "Vrb"},
	{CZG_FREE, 4, 2, "Buk"},
};
// Three consonants, each with "a", "o" and "e", to lengthen a stem before its ending: "Rad", "ov"
// and "ice" make "Radovice". "ov" is an ending as well, so the two next to each other would read
// "ovov".
constexpr const char *_name_czech_subst_postfix[] = {
	"av", "an", "at", "ov", "on", "ot", "ev", "en", "et",
};
// Grouped by gender, but not in the order of `CzechGender`: the neuter singular comes last. A
// search for a gender must not count on that order. An example of both tests: "Buk" has `allow` 4
// and `choose` 2. "ek" is of sort 4 but its 5 lacks bit 2; "ín" has bit 2 in its 7 but is of sort
// 2. What passes is "ec", "ov" and "ice".
constexpr CzechNameSubst _name_czech_subst_ending[] = {
	{CZG_SMASC, 6, 7, "ec"},
	{CZG_SMASC, 4, 5, "ek"},
	{CZG_SMASC, 4, 5, "inec"},
	{CZG_SMASC, 2, 7, "ín"},
	{CZG_SMASC, 1, 5, "ník"},
	{CZG_SMASC, 6, 7, "ov"},
	{CZG_SMASC, 2, 5, "ešov"},
	{CZG_SFEM, 4, 5, "ina"},
	{CZG_SFEM, 1, 7, "ka"},
	{CZG_SFEM, 1, 5, "nice"},
	{CZG_SFEM, 4, 5, "ová"},
	{CZG_PMASC, 4, 5, "any"},
	{CZG_PMASC, 1, 7, "ky"},
	{CZG_PMASC, 1, 5, "níky"},
	{CZG_PFEM, 6, 7, "ice"},
	{CZG_PFEM, 4, 5, "inky"},
	{CZG_PFEM, 6, 5, "ovice"},
	{CZG_PNEUT, 4, 5, "iska"},
	{CZG_SNEUT, 1, 5, "sko"},
	{CZG_SNEUT, 4, 5, "iště"},
};
// These have no blank in front, unlike the tails of other languages, so the text before must end
// in one. The river is already in the case that "nad" asks for, "Labem" and not "Labe"; a new one
// must be entered that way, as no table here bends it.
constexpr const char *_name_czech_suffix[] = {
	"nad Cidlinou", "nad Dyjí", "nad Bečvou", "nad Berounkou", "nad Jizerou", "nad Labem", "nad Lužnicí", "nad Metují",
	"nad Moravou", "nad Nisou", "nad Odrou", "nad Ohří", "nad Orlicí", "nad Otavou", "nad Sázavou", "nad Svratkou",
	"nad Vltavou", "pod Horou", "u Lesa",
};

/** The last letters of an adjective, by the gender of its noun and by its pattern. */
constexpr const char *_name_czech_patmod[][3] = {
	{"í", "ý", "X"},
	{"í", "á", "a"},
	{"í", "é", "o"},
	{"í", "é", "y"},
	{"í", "é", "y"},
	{"í", "á", "a"},
};

/* Swiss */
constexpr const char *_name_swiss_real[] = {
	"Aarau", "Aarberg", "Aarburg", "Adelboden", "Aigle", "Airolo", "Altdorf", "Altstätten", "Andermatt", "Appenzell",
	"Arbon", "Arosa", "Ascona", "Avenches", "Baden", "Basel", "Bellinzona", "Bern", "Biel", "Brienz", "Brig", "Brugg",
	"Bulle", "Burgdorf", "Bülach", "Carouge", "Chiasso", "Chur", "Davos", "Delémont", "Disentis", "Einsiedeln",
	"Engelberg", "Erlach", "Estavayer", "Faido", "Flims", "Flüelen", "Frauenfeld", "Fribourg", "Frutigen", "Genève",
	"Glarus", "Grandson", "Grindelwald", "Gruyères", "Gstaad", "Herisau", "Horgen", "Huttwil", "Ilanz", "Interlaken",
	"Kandersteg", "Klosters", "Kreuzlingen", "La Chaux-de-Fonds", "Langenthal", "Langnau", "Laufen", "Lausanne",
	"Le Locle", "Lenzburg", "Leuk", "Liestal", "Locarno", "Lugano", "Luzern", "Martigny", "Meiringen", "Mendrisio",
	"Monthey", "Montreux", "Morges", "Moudon", "Moutier", "Murten", "Neuchâtel", "Nyon", "Olten", "Orbe", "Payerne",
	"Pontresina", "Porrentruy", "Poschiavo", "Rapperswil", "Rheinfelden", "Romanshorn", "Rorschach", "Saignelégier",
	"Samedan", "Sarnen", "Schaffhausen", "Schwyz", "Scuol", "Sempach", "Sierre", "Sion", "Solothurn", "Spiez",
	"St. Gallen", "St. Moritz", "Stans", "Stein am Rhein", "Sursee", "Thun", "Thusis", "Unterseen", "Uster",
	"Vallorbe", "Vevey", "Visp", "Wattwil", "Weggis", "Weinfelden", "Wil", "Willisau", "Winterthur", "Yverdon",
	"Zermatt", "Zernez", "Zofingen", "Zug", "Zürich",
};

/* Danish */
constexpr const char *_name_danish_1[] = {
	"Gamle ", "Lille ", "Store ", "Ny ", "Nørre ", "Sønder ", "Øster ", "Vester ", "Over ", "Neder ", "Høje ",
	"Kongens ",
};
// First halves, to be written together with a word of `_name_danish_3`: "Bøge" and "lund" make
// "Bøgelund". An adjective of `_name_danish_1` stays a word of its own before them: "Store
// Bøgelund".
constexpr const char *_name_danish_2[] = {
	"Agern", "Aske", "Bakke", "Birke", "Bispe", "Bjørne", "Bred", "Brønde", "Bøge", "Bønde", "Dronning", "Due", "Dyb",
	"Ege", "Elle", "Falke", "Fiske", "Frede", "Frost", "Fugle", "Fyrre", "Gran", "Grøn", "Guld", "Gåse", "Hassel",
	"Havre", "Hegn", "Hejre", "Heste", "Hind", "Hjorte", "Humle", "Hvede", "Hvid", "Hyld", "Jern", "Kalk", "Kalve",
	"Kirke", "Kobber", "Kongs", "Korn", "Krage", "Krog", "Lærke", "Lang", "Ler", "Linde", "Lyng", "Mose", "Munke",
	"Mølle", "Odder", "Pile", "Præste", "Ravn", "Ring", "Rosen", "Rug", "Blå", "Rønne", "Salt", "Sand", "Silke",
	"Skjold", "Slot", "Smede", "Sol", "Sommer", "Sort", "Sten", "Stor", "Svane", "Sølv", "Tjørne", "Torne", "Ugle",
	"Ulve", "Vinter", "Ørne",
};
// Endings in lower case, none of which brings a linking letter. Where Danish wants one, it is on
// the first half, as in "Kongs" or "Bjørne".
constexpr const char *_name_danish_3[] = {
	"balle", "bjerg", "borg", "bro", "by", "bæk", "dal", "felt", "have", "havn", "holm", "holt", "huse", "høj",
	"kilde", "købing", "lund", "næs", "rup", "rød", "skov", "slev", "sted", "strand", "strup", "sund", "toft", "tved",
	"vang", "vig",
};

/* Turkish */
constexpr const char *_name_turkish_prefix[] = {
	"Ak", "Ala", "Bal", "Çifte", "Demir", "Gök", "Gümüş", "Kara", "Kırk", "Kızıl", "Koca", "Sarı", "Üç", "Yedi",
	"Yeni", "Yeşil",
};
// Trees and fruits in lower case, so they cannot open a name. Between the other two lists they
// give three parts: "Kara", "ağaç" and "köy" make "Karaağaçköy".
constexpr const char *_name_turkish_middle[] = {
	"ağaç", "ayva", "ceviz", "çınar", "kavak", "kiraz", "söğüt",
};
// Can close a name after a tree or right after the first part: "Ak" and "hisar" make "Akhisar".
constexpr const char *_name_turkish_suffix[] = {
	"bahçe", "çay", "çeşme", "göl", "hisar", "höyük", "köprü", "köy", "kuyu", "pınar", "su", "taş", "tepe", "yayla",
};
// Turkish has two letters, "İ" with a dot and "I" without: "İzmir", but "Iğdır". They must not be
// evened out, nor their case changed by the rules of another language.
constexpr const char *_name_turkish_real[] = {
	"Adana", "Afyon", "Akşehir", "Alanya", "Amasra", "Amasya", "Ankara", "Antakya", "Antalya", "Artvin", "Ayvalık",
	"Balıkesir", "Bandırma", "Bergama", "Bodrum", "Bolu", "Burdur", "Bursa", "Çanakkale", "Çankırı", "Çorum",
	"Denizli", "Edirne", "Edremit", "Erzincan", "Erzurum", "Eskişehir", "Fethiye", "Gaziantep", "Giresun", "Iğdır",
	"Isparta", "İskenderun", "İzmir", "İzmit", "Karaman", "Kars", "Kastamonu", "Kayseri", "Kırklareli", "Konya",
	"Kütahya", "Malatya", "Manisa", "Marmaris", "Mersin", "Muğla", "Nevşehir", "Niğde", "Ordu", "Rize", "Safranbolu",
	"Samsun", "Silifke", "Sinop", "Sivas", "Tarsus", "Tekirdağ", "Tokat", "Trabzon", "Uşak", "Ürgüp", "Van", "Yalova",
	"Zonguldak",
};

/* Italian */
constexpr const char *_name_italian_real[] = {
	"Alba", "Amalfi", "Ancona", "Aosta", "Arezzo", "Ascoli", "Asti", "Bari", "Bergamo", "Bologna", "Bolzano",
	"Brescia", "Brindisi", "Cagliari", "Carrara", "Caserta", "Catania", "Chieti", "Como", "Cortona", "Cosenza",
	"Cremona", "Crotone", "Cuneo", "Enna", "Faenza", "Ferrara", "Firenze", "Foggia", "Foligno", "Gaeta", "Genova",
	"Gorizia", "Grosseto", "Gubbio", "Imola", "Imperia", "Lecce", "Lecco", "Lodi", "Lucca", "Mantova", "Matera",
	"Merano", "Messina", "Milano", "Modena", "Napoli", "Novara", "Nuoro", "Olbia", "Oristano", "Orvieto", "Padova",
	"Palermo", "Parma", "Pavia", "Perugia", "Pesaro", "Pescara", "Piacenza", "Pisa", "Pistoia", "Potenza", "Ragusa",
	"Ravenna", "Roma", "Rovigo", "Salerno", "Siena", "Siracusa", "Spoleto", "Taranto", "Trento", "Udine", "Urbino",
	"Verona", "Vicenza",
};
// Words that go before a finished name and stay apart from it by their own blank: "Borgo
// Monterosso".
constexpr const char *_name_italian_pref[] = {
	"Badia ", "Bagni ", "Borgo ", "Cala ", "Casale ", "Corte ", "Foce ", "Marina ", "Piana ", "Pieve ", "Porto ",
	"Terme ",
};
// Masculine nouns, so an adjective stem after one of them needs "o": "Monte", "ross" and "o" make
// "Monterosso". The list is the sole record of the gender, and "Ponte" or "Monte" do not show it
// by their last letter.
constexpr const char *_name_italian_1m[] = {
	"Arco", "Bosco", "Campo", "Castel", "Cerro", "Colle", "Dosso", "Faggio", "Gorgo", "Guado", "Lago", "Lido", "Molo",
	"Monte", "Muro", "Nido", "Olmo", "Pian", "Pino", "Poggio", "Ponte", "Rio", "Ronco", "Salto", "Vado",
};
// Feminine nouns, which need "a" after the adjective stem: "Villa", "nuov" and "a" make
// "Villanuova".
constexpr const char *_name_italian_1f[] = {
	"Acqua", "Casa", "Cima", "Conca", "Fonte", "Fratta", "Isola", "Macchia", "Pergola", "Pietra", "Pineta", "Punta",
	"Quercia", "Riva", "Rocca", "Selva", "Sponda", "Terra", "Torre", "Valle", "Vigna", "Villa", "Volta",
};
// Adjectives cut off before the vowel that shows the gender, so they are not words yet. "vecchi"
// keeps its "i", because the full forms are "vecchio" and "vecchia".
constexpr const char *_name_italian_2[] = {
	"bell", "bianc", "boscos", "brull", "brun", "chiar", "dorat", "fiorit", "franc", "fresc", "gelat", "gross",
	"limpid", "lung", "murat", "ner", "nuov", "piccol", "quiet", "romit", "ross", "sant", "seren", "strett", "tiepid",
	"tond", "vecchi",
};
// The vowel that ends a stem of `_name_italian_2`: entry 0 for the masculine nouns, entry 1 for
// the feminine. Swapped, "Monte" and "ross" would make "Monterossa".
constexpr const char *mascul_femin_italian[] = {
	"o", "a",
};
// Words that stay the same after either gender and must get no further vowel: "Monte" and "leone"
// make "Monteleone", "Villa" and "verde" make "Villaverde". An adjective that bends, such as
// "rosso", belongs in `_name_italian_2` without its vowel.
constexpr const char *_name_italian_2i[] = {
	"corvo", "dolce", "falco", "felice", "ferro", "fiore", "forte", "gallo", "nobile", "grande", "grano", "leone",
	"luna", "lupo", "mare", "miele", "noce", "reale", "rosa", "sole", "stella", "vento", "verde",
};
// Tails in one form, and those that could bend, like " Nuovo" or " Alto", are masculine. They
// agree with names such as "Monterosso" but not with a feminine one.
constexpr const char *_name_italian_3[] = {
	" Alto", " Basso", " Calabro", " Cilento", " Ciociaro", " Etneo", " Irpino", " Laziale", " Ligure", " Lucano",
	" Marittimo", " Nuovo", " Piceno", " Romano", " Sannita", " Scalo", " Montano", " Toscano", " Umbro", " Vecchio",
	" Veneto",
};
// No blank at the end, on purpose: the next list begins with either a blank or the rest of the
// article. " sul" thus gives " sul Po", " sull'Adda" and " sulla Dora". A blank added here would
// tear the last two apart.
constexpr const char *_name_italian_river1[] = {
	" al", " nel", " del", " sul",
};
// The start of an entry finishes the word before it. A blank leaves " del" as it is, "l'" makes it
// " dell'" before a vowel, and "la" makes it " della" before a feminine name. A new river needs
// the right one of the three, not just its name.
constexpr const char *_name_italian_river2[] = {
	" Garda", " Lario", " Liri", " Mincio", " Panaro", " Piave", " Po", " Reno", " Serio", " Sile", " Tevere",
	" Ticino", " Tronto", "l'Adda", "l'Adige", "l'Aniene", "l'Arno", "l'Elsa", "l'Enza", "l'Isonzo", "l'Ofanto",
	"l'Oglio", "la Dora", "la Nera", "la Sesia",
};

/* Catalan */
constexpr const char *_name_catalan_real[] = {
	"Alcanar", "Alcover", "Alella", "Amposta", "Badalona", "Balaguer", "Banyoles", "Barcelona", "Berga", "Besalú",
	"Blanes", "Cadaqués", "Calella", "Cambrils", "Cardona", "Cervera", "Esparreguera", "Falset", "Figueres", "Flix",
	"Gandesa", "Girona", "Gironella", "Granollers", "Igualada", "La Bisbal", "La Seu d'Urgell", "Lleida", "Llívia",
	"Manlleu", "Manresa", "Martorell", "Mataró", "Mollerussa", "Montblanc", "Móra la Nova", "Olot", "Palafrugell",
	"Palamós", "Portbou", "Puigcerdà", "Reus", "Ripoll", "Roses", "Rubí", "Sabadell", "Salou", "Sitges", "Solsona",
	"Sort", "Súria", "Tarragona", "Tàrrega", "Terrassa", "Torelló", "Tortosa", "Tossa", "Tremp", "Ulldecona", "Valls",
	"Vic", "Vielha", "Vilafranca", "Vilassar", "Viladecans", "Vilaller", "Vinaròs",
};
// All end in the full "de ", which Catalan shortens to "d'" before a vowel. The nouns of
// `_name_catalan_1m` and `_name_catalan_1f` all begin with a consonant, so "Font de Vilanova" is
// right; one with a vowel in front would break this.
constexpr const char *_name_catalan_pref[] = {
	"Bac de ", "Cala de ", "Illa de ", "Cap de ", "Coll de ", "Costa de ", "Estany de ", "Font de ", "Horta de ",
	"Mas de ", "Molí de ", "Palau de ", "Pla de ", "Platja de ", "Pobla de ", "Pont de ", "Prat de ", "Riera de ",
	"Roda de ", "Sant Boi de ", "Sant Pau de ", "Sant Pol de ", "Santa Fe de ", "Segur de ", "Sot de ", "Serra de ",
	"Soler de ", "Torre de ", "Vall de ", "Vila de ", "Vinyes de ",
};
// Masculine nouns, for the endings of `_name_catalan_2m`: "Mont" and "blanc" make "Montblanc".
constexpr const char *_name_catalan_1m[] = {
	"Bosc", "Camp", "Castell", "Mont", "Port", "Puig",
};
// Feminine nouns, for the endings of `_name_catalan_2f`: "Vila" and "nova" make "Vilanova". With
// the masculine "nou" the name would be wrong.
constexpr const char *_name_catalan_1f[] = {
	"Casa", "Creu", "Pedra", "Riba", "Roca", "Sala", "Vila", "Vinya",
};
// Masculine adjectives in their full form, so no vowel follows as in the Italian lists.
constexpr const char *_name_catalan_2m[] = {
	"alt", "blanc", "clar", "fort", "gros", "nou", "roig", "vell",
};
// As long as the masculine list, but not in step with it: entry 0 is "blanca" here and "alt"
// there, and "franca" has no partner. The same pick therefore means different words, other than in
// the Polish lists.
constexpr const char *_name_catalan_2f[] = {
	"blanca", "clara", "franca", "freda", "llarga", "nova", "roja", "vella",
};
// These tell places of one name apart, and do not bend, so they suit nouns of either gender:
// "Montblanc de Mar", "Vilanova de Mar".
constexpr const char *_name_catalan_3[] = {
	" Despí", " Desvern", " de Baix", " de Dalt", " de Mar", " de Munt", " del Mas", " del Pi", " del Riu", " del Sol",
};
// Rivers with their preposition already on: "d'" before a vowel, as in " d'Ebre", and "de" before
// a consonant, as in " de Ter". Unlike the Italian pair of lists, this needs no second part, so a
// new river must come in its final form.
constexpr const char *_name_catalan_river1[] = {
	" d'Anoia", " d'Aran", " d'Ebre", " d'Onyar", " de Foix", " de Ter",
};
