namespace RibbonRoom;

/// <summary>A label that is visible while the debug layers are switched on.</summary>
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
