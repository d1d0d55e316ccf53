/*
 * Keeps the button in step with the multiplier on show, which can be a popup's preview instead of
 * the saved one. Initialize supplies the handler and activates the node. After that,
 * ShownMultiplierChanged redraws the button, and SpawnStarted can bring up the tooltip with an
 * attention animation, which a click stops before it opens the popup.
 */
namespace RibbonRoom;

/// <summary>The button with the current multiplier. It shows a tooltip once if the player can afford a higher one.</summary>
public sealed class EnergyMultiplierIcon
    : GameComponent,
        IEventReceiver<EnergyMultiplierEvents.ShownMultiplierChanged>,
        IEventReceiver<BoardEvents.SpawnStarted>
{
    public Picture Background = null!,
        IconImage = null!;
    public Label MultiplierText = null!;
    public EnergyMultiplierTooltip Tooltip = null!;
    public AnimationPreset AttentionAnimation = null!;

    private EnergyMultiplierHandler? _handler;
    private TweenSequence? _attentionTween;
    /// <summary>
    /// Never set back, so the limit of one tooltip holds for the life of this component, not per
    /// spawner.
    /// </summary>
    private bool _isTooltipShown;

    public void Initialize(EnergyMultiplierHandler handler)
    {
        _handler = handler;
        Node.SetActive(true);
        UpdateIcon(handler.Entity!.Multiplier);
    }

    public void OnButtonClicked()
    {
        // A killed tween leaves the background at the scale it had reached, hence the reset to 1.
        _attentionTween?.Kill();
        Background.Node.SetScale(1);
        Tooltip.Hide();
        EnergyMultiplierPopup.Open(_handler!, EnergyMultiplierPopupType.Main);
    }

    public void OnEvent(EnergyMultiplierEvents.ShownMultiplierChanged e) => UpdateIcon(e.Multiplier);

    public void OnEvent(BoardEvents.SpawnStarted e)
    {
        if (_isTooltipShown || _handler == null || e.Spawner.Data is not RechargingSpawnerBoardItem)
            return;
        if (!_handler.ShouldSuggestHigherMultiplier(e.Spawner.Entity.SetID, out var highest))
            return;
        _isTooltipShown = true;
        Tooltip.ShowMultiplier(highest);
        _attentionTween = AttentionAnimation.StartAnimation(Background.Node);
    }

    private void UpdateIcon(int multiplier)
    {
        // An event can arrive before the handler or its sprites are set. The button then stays
        // unchanged until Initialize draws it.
        if (_handler?.Sprites is not { } assets)
            return;
        Background.Sprite = assets.GetButtonSprite(multiplier);
        IconImage.Sprite = assets.GetSpawnerEnergySprite(multiplier);
        MultiplierText.Text = $"x{multiplier}";
    }
}
