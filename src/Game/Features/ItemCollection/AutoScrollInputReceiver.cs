namespace RibbonRoom.TimedFeatures;

/// <summary>Lies over a list while it scrolls by itself, so that any touch stops it.</summary>
public sealed class AutoScrollInputReceiver : Component, IPressHandler
{
    public event Action? Touched;

    public void OnPress(PointerEvent pointer) => Touched?.Invoke();
}
