/*
 * Fills in the booster's texts and the reason it can't be used, and keeps its button above the
 * popup meanwhile. Initialize raises the button and OnDestroy puts it back, so the button is kept
 * in a field between the two.
 */
namespace RibbonRoom;

/// <summary>Explains why there is no item on which a booster can be used now.</summary>
public sealed class BoosterNotUsablePopup : BasePopup
{
    public Picture BoosterImage = null!;
    public Label BoosterDescriptionText = null!,
        NotUsableReasonText = null!;

    private BoosterButton? _boosterButton;

    public override string GetNameForAnalytics() => "booster_not_usable";

    public override bool IgnoresBackgroundClicks() => false;

    public override void PlayOpeningSound() { }

    public void Initialize(BoosterData data, BoosterButton boosterButton, string notUsableText)
    {
        BoosterImage.Sprite = data.BoosterImage;
        TitleText!.Text = data.GetLocalizedName();
        BoosterDescriptionText.Text = data.GetLocalizedDescription();
        NotUsableReasonText.Text = notUsableText;
        _boosterButton = boosterButton;
        _boosterButton.SetShownAbovePopup(isShownAbove: true);
    }

    protected override void OnDestroy()
    {
        // The button may be destroyed before the popup, and then there is no look left to restore.
        if (_boosterButton.IsAlive() && _boosterButton.Node.IsAlive())
            _boosterButton.SetShownAbovePopup(isShownAbove: false);
        base.OnDestroy();
    }
}
