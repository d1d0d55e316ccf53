namespace RibbonRoom;

/// <summary>Ends the game.</summary>
public sealed class QuitSceneController : Component
{
    protected override void OnStart() => App.RequestQuit();
}
