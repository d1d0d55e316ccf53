namespace RibbonRoom;

/// <summary>Offers a player who is stuck on the splash to write to support.</summary>
public sealed class SplashScreenSupportPopup : SplashDialog
{
    public void Open()
    {
        TitleText.Text = Localizer.Text("key_reach_us_title");
        EventBus<SplashScreenEvent.SupportPopupOpened>.Raise(new());
        Show();
    }

    public void SupportButtonClicked()
    {
        SupportMail.Open();
        CloseClicked();
    }

    public override void CloseClicked()
    {
        Hide();
        EventBus<SplashScreenEvent.SupportPopupClosed>.Raise(new());
    }
}
