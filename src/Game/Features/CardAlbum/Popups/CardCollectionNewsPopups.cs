namespace RibbonRoom;

/// <summary>Tells something about the album, and shows what the full book pays.</summary>
public abstract class CardCollectionNewsPopup : CardCollectionPopup
{
    public Label TopInfoText = null!;
    public Label BottomInfoText = null!;
    public Node GrandPrize = null!;

    public override void Initialize(CardCollectionHandler handler)
    {
        base.Initialize(handler);
        ShowRewards(GrandPrize, handler.Album.Reward);
    }

    protected void MarkTeaserShown()
    {
        Handler.AlbumEntity.IsTeaserShown = true;
        EventBusRaiser.SaveBoard();
    }

    /// <summary>Whoever puts the news away opens the book herself, as reports tell.</summary>
    protected void OpenBookLater() =>
        PopupManager.OpenLater<CardCollectionMainPopup>(() =>
            PopupManager.Open<CardCollectionMainPopup>(popup => popup.Initialize(Handler))
        );
}

/// <summary>A new book is coming, for players of a higher level.</summary>
public sealed class CardCollectionTeaserPopup : CardCollectionNewsPopup
{
    protected override string Kind => "teaser_eligibility";

    public override void Initialize(CardCollectionHandler handler)
    {
        base.Initialize(handler);
        TopInfoText.Text = handler.Text("key_popup_new_album");
        BottomInfoText.Text = handler.Text("key_teaser_popup_info", handler.Album.UnlockLevel);
        MarkTeaserShown();
    }
}

/// <summary>Opens the book. A player who has never had one is taught first.</summary>
public sealed class CardCollectionStartPopup : CardCollectionNewsPopup
{
    protected override string Kind => "start";

    public override void Initialize(CardCollectionHandler handler)
    {
        base.Initialize(handler);
        TopInfoText.Text = handler.Text(handler.IsKnownBook ? "key_popup_new_album_again" : "key_popup_new_album");
        BottomInfoText.Text = handler.Text("key_start_popup_info");
        MarkTeaserShown();
        // A lesson would wait for the level's chest, and the album with it.
        if (!handler.IsTutorialCompleted && CurrentGame.Player!.User.TempLevelUpPopupInfo.Set)
            Lessons.Skip(handler.TutorialIndex);
        if (handler.IsTutorialCompleted)
            handler.StartCollection();
        else
            Lessons.Invite(handler);
    }

    /// <summary>The lesson leads to the book by itself.</summary>
    public override void ClosePopupClick()
    {
        if (Handler.IsActive)
            OpenBookLater();
        Close();
    }
}

/// <summary>The last call.</summary>
public sealed class CardCollectionAlmostFinishedPopup : CardCollectionNewsPopup
{
    public List<Label> Units = [];

    protected override string Kind => "almost_finished";

    public override void Initialize(CardCollectionHandler handler)
    {
        base.Initialize(handler);
        TopInfoText.Text = handler.Text("key_hurry_up");
        int stars = handler.AlbumEntity.StarCount;
        BottomInfoText.Text = handler.Text($"key_almost_finished_popup_info{(stars > 0 ? "" : "_no_stars")}", stars);
        handler.AlbumEntity.IsAlmostFinishShown = true;
        EventBusRaiser.SaveBoard();
        ShowTime();
    }

    public override void ClosePopupClick()
    {
        OpenBookLater();
        Close();
    }

    protected override void UpdateTick()
    {
        base.UpdateTick();
        ShowTime();
    }

    private void ShowTime()
    {
        var left = TimeSpan.FromMilliseconds(Math.Max(0, Handler.RemainingTime));
        foreach (var (label, value) in Units.Zip([left.Days, left.Hours, left.Minutes, left.Seconds]))
            label.Text = $"{value}";
    }
}
