namespace RibbonRoom;

/// <summary>The base of popups that announce something about the album and show its reward.</summary>
public abstract class CardAlbumAnnouncementPopup : CardAlbumPopupBase
{
    public Label TopInfoText = null!;
    public Label BottomInfoText = null!;
    public Node GrandPrize = null!;

    public override void Initialize(CardAlbum album)
    {
        base.Initialize(album);
        ShowRewards(GrandPrize, album.AlbumConfig.Reward);
    }

    protected void MarkTeaserShown()
    {
        Album.AlbumEntity.IsTeaserShown = true;
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>Opens the album once no other popup is open.</summary>
    protected void OpenAlbumAfterClosing() =>
        PopupManager.OpenWhenIdle<CardAlbumMainPopup>(() => PopupManager.Open<CardAlbumMainPopup>(popup => popup.Initialize(Album)));
}

/// <summary>Announces an album that starts at a higher player level.</summary>
public sealed class CardAlbumTeaserPopup : CardAlbumAnnouncementPopup
{
    protected override string NameSuffixForAnalytics => "teaser_eligibility";

    public override void Initialize(CardAlbum album)
    {
        base.Initialize(album);
        TopInfoText.Text = album.GetAlbumText("key_popup_new_album");
        BottomInfoText.Text = album.GetAlbumText("key_teaser_popup_info", album.AlbumConfig.UnlockLevel);
        MarkTeaserShown();
    }
}

/// <summary>Starts the album, after its tutorial if the player has not completed it.</summary>
public sealed class CardAlbumStartPopup : CardAlbumAnnouncementPopup
{
    protected override string NameSuffixForAnalytics => "start";

    public override void Initialize(CardAlbum album)
    {
        base.Initialize(album);
        TopInfoText.Text = album.GetAlbumText(
            album.HasPlayerStartedOtherAlbumWithSamePages ? "key_popup_new_album_again" : "key_popup_new_album"
        );
        BottomInfoText.Text = album.GetAlbumText("key_start_popup_info");
        MarkTeaserShown();
        MarkTutorialCompletedIfLevelUpPopupIsDue(album);
        var willTutorialStartAlbum = !album.IsTutorialCompleted;
        if (willTutorialStartAlbum)
            Tutorials.StartFeatureTutorialWithoutPause(album);
        else
            album.StartAlbum();
    }

    /// <summary>A due level-up popup would delay the tutorial and thereby the album, so the tutorial is skipped.</summary>
    private static void MarkTutorialCompletedIfLevelUpPopupIsDue(CardAlbum album)
    {
        var isLevelUpPopupDue = CurrentGame.Player!.User.IsLevelUpPending();
        if (isLevelUpPopupDue && !album.IsTutorialCompleted)
            Tutorials.MarkStepCompleted(album.TutorialId);
    }

    /// <summary>Opens the album, unless the tutorial will do so.</summary>
    public override void OnCloseClicked()
    {
        if (Album.IsActive)
            OpenAlbumAfterClosing();
        Close();
    }
}

/// <summary>Reminds the player that the album ends soon.</summary>
public sealed class CardAlbumAlmostFinishedPopup : CardAlbumAnnouncementPopup
{
    public List<Label> TimeUnitTexts = [];

    protected override string NameSuffixForAnalytics => "almost_finished";

    public override void Initialize(CardAlbum album)
    {
        base.Initialize(album);
        TopInfoText.Text = album.GetAlbumText("key_hurry_up");
        int stars = album.AlbumEntity.StarCount;
        string infoKey = stars > 0 ? "key_almost_finished_popup_info" : "key_almost_finished_popup_info_no_stars";
        BottomInfoText.Text = album.GetAlbumText(infoKey, stars);
        album.AlbumEntity.IsAlmostFinishShown = true;
        EventRaiser.RequestPlayerDataSave();
        UpdateRemainingTime();
    }

    public override void OnCloseClicked()
    {
        OpenAlbumAfterClosing();
        Close();
    }

    protected override void UpdateEveryFrame()
    {
        base.UpdateEveryFrame();
        UpdateRemainingTime();
    }

    private void UpdateRemainingTime()
    {
        var left = TimeSpan.FromMilliseconds(Math.Max(0, Album.MsUntilEnd));
        foreach (var (label, value) in TimeUnitTexts.Zip([left.Days, left.Hours, left.Minutes, left.Seconds]))
            label.Text = $"{value}";
    }
}
