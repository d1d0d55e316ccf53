namespace RibbonRoom;

/// <summary>Quits the game as soon as the scene starts.</summary>
public sealed class QuitSceneController : Component
{
    protected override void OnStart() => App.RequestQuit();
}
