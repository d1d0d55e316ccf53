namespace RibbonRoom;

/// <summary>Tells something about the album, and shows what the full book pays.</summary>
public abstract class CardAlbumNewsPopup : CardAlbumPopup
{
    public Label TopInfoText = null!;
    public Label BottomInfoText = null!;
    public Node GrandPrize = null!;

    public override void Initialize(CardAlbumHandler handler)
    {
        base.Initialize(handler);
        ShowRewards(GrandPrize, handler.AlbumConfig.Reward);
    }

    protected void MarkTeaserShown()
    {
        Handler.AlbumEntity.IsTeaserShown = true;
        EventBusRaiser.SaveBoard();
    }

    /// <summary>Whoever puts the news away opens the book herself, as reports tell.</summary>
    protected void OpenAlbumAfterClosing() =>
        PopupManager.OpenWhenIdle<CardAlbumMainPopup>(() => PopupManager.Open<CardAlbumMainPopup>(popup => popup.Initialize(Handler)));
}

/// <summary>A new book is coming, for players of a higher level.</summary>
public sealed class CardAlbumTeaserPopup : CardAlbumNewsPopup
{
    protected override string ReportNameSuffix => "teaser_eligibility";

    public override void Initialize(CardAlbumHandler handler)
    {
        base.Initialize(handler);
        TopInfoText.Text = handler.GetText("key_popup_new_album");
        BottomInfoText.Text = handler.GetText("key_teaser_popup_info", handler.AlbumConfig.UnlockLevel);
        MarkTeaserShown();
    }
}

/// <summary>Opens the book. A player who has never had one is taught first.</summary>
public sealed class CardAlbumStartPopup : CardAlbumNewsPopup
{
    protected override string ReportNameSuffix => "start";

    public override void Initialize(CardAlbumHandler handler)
    {
        base.Initialize(handler);
        TopInfoText.Text = handler.GetText(handler.HasStartedSameAlbumBefore ? "key_popup_new_album_again" : "key_popup_new_album");
        BottomInfoText.Text = handler.GetText("key_start_popup_info");
        MarkTeaserShown();
        // A lesson would wait for the level's chest, and the album with it.
        var isLevelUpPopupPending = CurrentGame.Player!.User.TempLevelUpPopupInfo.Set;
        if (!handler.IsTutorialCompleted && isLevelUpPopupPending)
            Lessons.MarkCompleted(handler.MainTutorialStep);
        if (handler.IsTutorialCompleted)
            handler.StartAlbum();
        else
            Lessons.StartFeatureTutorialWithoutPause(handler);
    }

    /// <summary>The lesson leads to the book by itself.</summary>
    public override void OnCloseClicked()
    {
        if (Handler.IsActive)
            OpenAlbumAfterClosing();
        Close();
    }
}

/// <summary>The last call.</summary>
public sealed class CardAlbumAlmostFinishedPopup : CardAlbumNewsPopup
{
    public List<Label> TimeUnitTexts = [];

    protected override string ReportNameSuffix => "almost_finished";

    public override void Initialize(CardAlbumHandler handler)
    {
        base.Initialize(handler);
        TopInfoText.Text = handler.GetText("key_hurry_up");
        int stars = handler.AlbumEntity.StarCount;
        string infoKey = stars > 0 ? "key_almost_finished_popup_info" : "key_almost_finished_popup_info_no_stars";
        BottomInfoText.Text = handler.GetText(infoKey, stars);
        handler.AlbumEntity.IsAlmostFinishShown = true;
        EventBusRaiser.SaveBoard();
        UpdateRemainingTime();
    }

    public override void OnCloseClicked()
    {
        OpenAlbumAfterClosing();
        Close();
    }

    protected override void UpdateTick()
    {
        base.UpdateTick();
        UpdateRemainingTime();
    }

    private void UpdateRemainingTime()
    {
        var left = TimeSpan.FromMilliseconds(Math.Max(0, Handler.RemainingMs));
        foreach (var (label, value) in TimeUnitTexts.Zip([left.Days, left.Hours, left.Minutes, left.Seconds]))
            label.Text = $"{value}";
    }
}
