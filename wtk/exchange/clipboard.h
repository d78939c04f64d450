#pragma once

class IBase;
class ICopyHooks;
class IPasteHooks;

// Copy and paste of whatever a window offers and takes. (Plain text: clipboardtext.h.) False: nothing was
// copied, and the clipboard is as it was; or nothing was pasted.
bool copyToClipboard(IBase* source, ICopyHooks* hooks);
bool pasteFromClipboard(IBase* target, IPasteHooks* hooks);
