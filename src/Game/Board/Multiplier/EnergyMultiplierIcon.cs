namespace RibbonRoom;

/// <summary>
/// The button beside the energy counter that shows the multiplier. Once, it tells of a higher one that the player can afford.
/// </summary>
public sealed class EnergyMultiplierIcon
    : BaseSubscriber,
        IEventReceiver<EnergyMultiplierEvents.MultiplierViewChanged>,
        IEventReceiver<BoardEvent.Spawning>
{
    public Picture Background = null!,
        IconImage = null!;
    public Label MultiplierText = null!;
    public EnergyMultiplierTooltip Tooltip = null!;
    public AnimationLoop AttentionLoop = null!;

    private EnergyMultiplierHandler? _handler;
    private Sequence? _attention;
    private bool _isTooltipShown;

    public void Initialize(EnergyMultiplierHandler handler)
    {
        _handler = handler;
        Node.SetActive(true);
        ArrangeIcon(handler.Entity!.Multiplier);
    }

    public void OnButtonClicked()
    {
        _attention?.Kill();
        Background.Node.SetScale(1);
        Tooltip.HideAnimation();
        EnergyMultiplierPopup.Open(_handler!, EnergyMultiplierPopupType.Main);
    }

    public void OnEvent(EnergyMultiplierEvents.MultiplierViewChanged e) => ArrangeIcon(e.Multiplier);

    public void OnEvent(BoardEvent.Spawning e)
    {
        if (_isTooltipShown || _handler == null || e.Spawner.Data is not BoardItemSpawnerData)
            return;
        if (!_handler.ShouldShowTooltip(e.Spawner, out var highest))
            return;
        _isTooltipShown = true;
        Tooltip.Initialize(highest);
        _attention = AttentionLoop.StartAnim(Background.Node);
    }

    private void ArrangeIcon(int multiplier)
    {
        if (_handler?.Assets is not { } assets)
            return;
        (Background.Sprite, IconImage.Sprite) = (assets.GetButtonSprite(multiplier), assets.GetSpawnerEnergySprite(multiplier));
        MultiplierText.Text = $"x{multiplier}";
    }
}
