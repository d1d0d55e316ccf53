using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Shows notifications of the system. SDL supports them, but its C# bindings lack the functions.</summary>
/// <param name="areSimulated">True for an invisible window, which shows no notifications.</param>
internal sealed partial class SystemNotifications(bool areSimulated)
{
    private readonly Dictionary<uint, Action> _clickActionsById = [];
    private uint _lastSimulatedId;

    /// <summary>Shows a notification. Returns an action that removes it, or null if the system shows none.</summary>
    public Action? Show(string title, string text, Action onClicked)
    {
        var id = areSimulated ? ++_lastSimulatedId : Show(title, text);
        if (id == 0)
            return null;
        _clickActionsById[id] = onClicked;
        return RemoveIfNotClicked;

        void RemoveIfNotClicked()
        {
            if (_clickActionsById.Remove(id))
                SDL_RemoveNotification(id);
        }
    }

    public void OnClicked(uint id)
    {
        if (_clickActionsById.Remove(id, out var clicked))
            clicked();
    }

    private static uint Show(string title, string text)
    {
        var properties = SDL_CreateProperties();
        SDL_SetStringProperty(properties, "SDL.notification.title", title);
        SDL_SetStringProperty(properties, "SDL.notification.message", text);
        var id = SDL_ShowNotificationWithProperties((uint)properties);
        SDL_DestroyProperties(properties);
        return id;
    }

    [LibraryImport("SDL3")]
    private static partial uint SDL_ShowNotificationWithProperties(uint properties);

    [LibraryImport("SDL3")]
    [return: MarshalAs(UnmanagedType.U1)]
    private static partial bool SDL_RemoveNotification(uint id);
}
