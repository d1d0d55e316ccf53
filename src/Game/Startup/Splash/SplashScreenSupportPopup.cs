namespace RibbonRoom;

/// <summary>Offers to contact support when startup takes too long or can't continue.</summary>
public sealed class SplashScreenSupportPopup : SplashDialog
{
    public void OpenSupportPopup()
    {
        TitleText.Text = Localizer.GetText("key_reach_us_title");
        EventBus<SplashScreenEvents.SupportPopupOpened>.Raise(new());
        Show();
    }

    public void OnSupportClicked()
    {
        SupportMail.OpenMailProgram();
        OnCloseClicked();
    }

    public override void OnCloseClicked()
    {
        Hide();
        EventBus<SplashScreenEvents.SupportPopupClosed>.Raise(new());
    }
}
