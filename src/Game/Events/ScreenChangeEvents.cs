namespace RibbonRoom;

/// <summary>The stages of a change between the home screen and the board screen.</summary>
public static partial class ScreenChangeEvents
{
    public record struct ScreenChangeStarted(CameraController CameraController, Camera CurrentCamera) : IBusEvent;

    public record struct ScreenChangeCompleted(CameraController CameraController, Camera CurrentCamera, bool IsAfterLevelUp) : IBusEvent;

    public record struct ScreenReadyForPopups(CameraController CameraController, Camera CurrentCamera) : IBusEvent;
}
