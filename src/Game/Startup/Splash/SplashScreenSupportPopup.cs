namespace RibbonRoom;

/// <summary>Offers a player who is stuck on the splash to write to support.</summary>
public sealed class SplashScreenSupportPopup : SplashDialog
{
    public void Open()
    {
        TitleText.Text = Localizer.GetText("key_reach_us_title");
        EventBus<SplashScreenEvents.SupportPopupOpened>.Raise(new());
        Show();
    }

    public void OnSupportClicked()
    {
        SupportMail.Open();
        OnCloseClicked();
    }

    public override void OnCloseClicked()
    {
        Hide();
        EventBus<SplashScreenEvents.SupportPopupClosed>.Raise(new());
    }
}
