// The stages of a change between the home screen and the board screen.
namespace RibbonRoom.ScreenChangeEvents;

public record struct ScreenChangeStarted(CameraController CameraController, Camera CameraOfNewScreen) : IBusEvent;

public record struct ScreenChangeCompleted(CameraController CameraController, Camera CameraOfNewScreen, bool IsAfterLevelUp) : IBusEvent;

public record struct ScreenReadyForPopups(CameraController CameraController, Camera CameraOfNewScreen) : IBusEvent;
