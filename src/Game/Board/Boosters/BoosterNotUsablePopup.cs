namespace RibbonRoom;

/// <summary>Explains why a booster cannot be used on any item now.</summary>
public sealed class BoosterNotUsablePopup : BasePopup
{
    public Picture BoosterImage = null!;
    public Label BoosterDescription = null!,
        NotUsableText = null!;

    private BoosterButton? _button;

    public override string GetReportedName() => "booster_not_usable";

    public override bool IgnoresBackgroundClicks() => false;

    public override void PlayOpeningSound() { }

    public void Initialize(BoosterItemData data, BoosterButton boosterButton, string notUsableText)
    {
        BoosterImage.Sprite = data.BoosterImage;
        TitleText!.Text = data.GetLocalizedName();
        BoosterDescription.Text = data.GetLocalizedDescription();
        NotUsableText.Text = notUsableText;
        _button = boosterButton;
        _button.SetSpotlight(isLit: true);
    }

    protected override void OnDestroy()
    {
        if (_button.IsAlive() && _button.Node.IsAlive())
            _button.SetSpotlight(isLit: false);
        base.OnDestroy();
    }
}
