/**
 * The console's commands for network games: joining, talking, and what the owner of a server does.
 */
#pragma once

#include "gui/console/console_internal.h"

IConsoleCmdProc ConSay;
IConsoleCmdProc ConSayCompany;
IConsoleCmdProc ConSayClient;
IConsoleCmdProc ConNetworkConnect;
IConsoleCmdProc ConNetworkReconnect;
IConsoleCmdProc ConRcon;
IConsoleCmdProc ConNetworkClients;
IConsoleCmdProc ConStatus;
IConsoleCmdProc ConServerInfo;
IConsoleCmdProc ConCompanies;
IConsoleCmdProc ConJoinCompany;
IConsoleCmdProc ConMoveClient;
IConsoleCmdProc ConResetCompany;
IConsoleCmdProc ConCompanyPassword;
IConsoleCmdProc ConClientNickChange;
IConsoleCmdProc ConKick;
IConsoleCmdProc ConBan;
IConsoleCmdProc ConUnBan;
IConsoleCmdProc ConBanList;
IConsoleCmdProc ConPauseGame;
IConsoleCmdProc ConUnPauseGame;
