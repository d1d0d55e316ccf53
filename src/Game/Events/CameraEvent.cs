namespace RibbonRoom;

/// <summary>The stages of a switch between the home screen and the board.</summary>
public static partial class CameraEvent
{
    public record struct CameraChangedRequest(CameraController CameraController, Camera CurrentCamera) : IEvent;

    public record struct CameraChangeCompleted(CameraController CameraController, Camera CurrentCamera, bool LevelUp) : IEvent;

    public record struct CameraChangeCompletedPostEvent(CameraController CameraController, Camera CurrentCamera) : IEvent;
}
