namespace RibbonRoom;

/// <summary>Introduces the redesigned screens, once, to players who knew the old ones.</summary>
public class ScreenRedesignIntroPopup : BasePopup
{
    public Label DescriptionText = null!;
    public Button OKButton = null!;

    public override string GetNameForAnalytics() => "new_ui_popup";

    public void Initialize()
    {
        OKButton.Clicked += OnCloseClicked;
        DescriptionText.Text = LocalizedTexts.Get("key_new_ui_popup_description_440");
        CurrentGame.Player!.MarkScreenRedesignIntroPopupAsShown();
    }
}
