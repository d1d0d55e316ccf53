namespace RibbonRoom;

/// <summary>Explains why a booster has nothing to work on.</summary>
public sealed class BoosterNotUsablePopup : BasePopup
{
    public Picture BoosterImage = null!;
    public Label BoosterDescription = null!,
        NotUsableText = null!;

    private BoosterItemController? _button;

    public override string GetName() => "booster_not_usable";

    public override bool DisableDismissWithBackgroundClick() => false;

    public override void PlayOpeningSound() { }

    public void Initialize(BoosterItemData data, BoosterItemController boosterController, string notUsableText)
    {
        (BoosterImage.Sprite, TitleText!.Text, BoosterDescription.Text) = (
            data.BoosterImage,
            data.GetLocalizedName(),
            data.GetLocalizedDescription()
        );
        NotUsableText.Text = notUsableText;
        _button = boosterController;
        _button.ArrangeSpotlight(isLit: true);
    }

    protected override void OnDestroy()
    {
        if (_button.IsAlive() && _button.Node.IsAlive())
            _button.ArrangeSpotlight(isLit: false);
        base.OnDestroy();
    }
}
