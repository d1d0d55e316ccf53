namespace RibbonRoom;

/// <summary>A label for testers, to be seen while the panel's debug layers are on.</summary>
public sealed class DebugLayer : Component, IEventReceiver<DebugEvent.ShowDebugLayers>
{
    public Label Text = null!;

    public void OnEvent(DebugEvent.ShowDebugLayers e) => Text.Node.SetActive(e.IsEnabled);

    protected override void OnCreate()
    {
        EventBus.Register(this);
        Text.Node.SetActive(DebugOptions.Current.ShowDebugLayers);
    }

    protected override void OnDestroy() => EventBus.UnRegister(this);
}
