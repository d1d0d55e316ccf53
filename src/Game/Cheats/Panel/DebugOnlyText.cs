namespace RibbonRoom;

/// <summary>A label that is visible while the debug layers are switched on.</summary>
public sealed class DebugOnlyText : Component, IEventReceiver<DebugEvents.DebugLayersToggled>
{
    public Label Text = null!;

    public void OnEvent(DebugEvents.DebugLayersToggled e) => Text.Node.SetActive(e.AreLayersShown);

    protected override void OnCreate()
    {
        EventBus.Register(this);
        Text.Node.SetActive(DebugOptions.Current.ShowDebugLayers);
    }

    protected override void OnDestroy() => EventBus.Unregister(this);
}
