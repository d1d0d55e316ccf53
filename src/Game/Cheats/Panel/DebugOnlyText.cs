namespace RibbonRoom;

/// <summary>A label that is visible only while the debug overlay is shown.</summary>
public sealed class DebugOnlyText : Component, IEventReceiver<DebugEvents.DebugOverlayToggled>
{
    public Label Text = null!;

    public void OnEvent(DebugEvents.DebugOverlayToggled e) => Text.Node.SetActive(e.IsOverlayShown);

    protected override void OnCreate()
    {
        EventBus.Register(this);
        Text.Node.SetActive(DebugOptions.Current.ShowDebugLayers);
    }

    protected override void OnDestroy() => EventBus.Unregister(this);
}
