namespace Tavrel;

/// <summary>The stages of a switch between the home screen and the board.</summary>
public static partial class CameraEvent
{
}
