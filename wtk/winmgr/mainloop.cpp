#include "wtk/winmgr/mainloop.h"

#include <cstdlib>

#include "base/log.h"
#include "wtk/widget/tooltip.h"
#include "wtk/window/navigation.h"
#include "wtk/winmgr/iapphooks.h"

static IAppHooks* activeApp = nullptr; // the application lives as long as the process

IAppHooks* getActiveApp() { return activeApp; }

void processMessage(IAppHooks* hooks) {
    activeApp = hooks;
    MSG message;
    if (!GetMessageA(&message, 0, 0, 0)) {
        cout << "exiting" << endl;
        std::exit(int(message.wParam));
    }
    if (processNavigationKey(message) || hooks->filterMessage(message)) return;
    TranslateMessage(&message);
    if (!trackTooltip(message)) DispatchMessageA(&message);
}
