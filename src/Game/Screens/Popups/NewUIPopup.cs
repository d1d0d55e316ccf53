namespace VevazAzovaz.Screens;

/// <summary>Shows the redesigned screens, once, to a player who knew the old ones.</summary>
public class NewUIPopup : BasePopup
{
    public Label DescriptionText = null!;
    public Button OKButton = null!;

    public override string GetName() => "new_ui_popup";

    public void Initialize(BoardEntity boardEntity, string descriptionText)
    {
        OKButton.Clicked += ClosePopupClick;
        DescriptionText.Text = descriptionText;
        boardEntity.SetNewUIPopupShown440();
    }
}
