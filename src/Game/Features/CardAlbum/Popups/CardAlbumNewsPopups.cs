namespace RibbonRoom;

/// <summary>The base of popups that announce something about the album and show its reward.</summary>
public abstract class CardAlbumAnnouncementPopup : CardAlbumPopupBase
{
    public Label TopInfoText = null!;
    public Label BottomInfoText = null!;
    public Node GrandPrize = null!;

    public override void Initialize(CardAlbum handler)
    {
        base.Initialize(handler);
        ShowRewards(GrandPrize, handler.AlbumConfig.Reward);
    }

    protected void MarkTeaserShown()
    {
        Handler.AlbumEntity.IsTeaserShown = true;
        EventBusRaiser.SavePlayerData();
    }

    /// <summary>Opens the album once no other popup is open.</summary>
    protected void OpenAlbumAfterClosing() =>
        PopupManager.OpenWhenIdle<CardAlbumMainPopup>(() => PopupManager.Open<CardAlbumMainPopup>(popup => popup.Initialize(Handler)));
}

/// <summary>Announces an album that starts at a higher player level.</summary>
public sealed class CardAlbumTeaserPopup : CardAlbumAnnouncementPopup
{
    protected override string ReportNameSuffix => "teaser_eligibility";

    public override void Initialize(CardAlbum handler)
    {
        base.Initialize(handler);
        TopInfoText.Text = handler.GetAlbumText("key_popup_new_album");
        BottomInfoText.Text = handler.GetAlbumText("key_teaser_popup_info", handler.AlbumConfig.UnlockLevel);
        MarkTeaserShown();
    }
}

/// <summary>Starts the album, after its tutorial if the player has not completed it.</summary>
public sealed class CardAlbumStartPopup : CardAlbumAnnouncementPopup
{
    protected override string ReportNameSuffix => "start";

    public override void Initialize(CardAlbum handler)
    {
        base.Initialize(handler);
        TopInfoText.Text = handler.GetAlbumText(handler.HasStartedAlbumWithSamePages ? "key_popup_new_album_again" : "key_popup_new_album");
        BottomInfoText.Text = handler.GetAlbumText("key_start_popup_info");
        MarkTeaserShown();
        SkipTutorialIfLevelUpPopupIsDue(handler);
        if (handler.IsTutorialCompleted)
            handler.StartAlbum();
        else
            Tutorials.StartFeatureTutorialWithoutPause(handler);
    }

    /// <summary>A due level-up popup would delay the tutorial and thereby the album, so the tutorial is skipped.</summary>
    private static void SkipTutorialIfLevelUpPopupIsDue(CardAlbum handler)
    {
        var isLevelUpPopupDue = CurrentGame.Player!.User.TempLevelUpPopupInfo.Set;
        if (isLevelUpPopupDue && !handler.IsTutorialCompleted)
            Tutorials.MarkStepCompleted(handler.MainTutorialStep);
    }

    /// <summary>Opens the album, unless the tutorial will do so.</summary>
    public override void OnCloseClicked()
    {
        if (Handler.IsActive)
            OpenAlbumAfterClosing();
        Close();
    }
}

/// <summary>Reminds the player that the album ends soon.</summary>
public sealed class CardAlbumAlmostFinishedPopup : CardAlbumAnnouncementPopup
{
    public List<Label> TimeUnitTexts = [];

    protected override string ReportNameSuffix => "almost_finished";

    public override void Initialize(CardAlbum handler)
    {
        base.Initialize(handler);
        TopInfoText.Text = handler.GetAlbumText("key_hurry_up");
        int stars = handler.AlbumEntity.StarCount;
        string infoKey = stars > 0 ? "key_almost_finished_popup_info" : "key_almost_finished_popup_info_no_stars";
        BottomInfoText.Text = handler.GetAlbumText(infoKey, stars);
        handler.AlbumEntity.IsAlmostFinishShown = true;
        EventBusRaiser.SavePlayerData();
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
        var left = TimeSpan.FromMilliseconds(Math.Max(0, Handler.RemainingMs));
        foreach (var (label, value) in TimeUnitTexts.Zip([left.Days, left.Hours, left.Minutes, left.Seconds]))
            label.Text = $"{value}";
    }
}
