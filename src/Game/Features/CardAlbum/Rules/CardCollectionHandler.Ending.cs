namespace RibbonRoom;

// An album that is over says goodbye with its book, whose star shop stays open until she closes it.
public sealed partial class CardCollectionHandler : ITurnHandler
{
    public Turn Turn =>
        IsInitialized && _manager.ActiveCardCollectionHandler == this && _record is { } record
            ? new(IsCollectionFinished ? 0 : Album.EndTime, record.IsStarted, record.IsFinishedCompletely)
            : default;

    public bool CanSayGoodbye => Live.IsHomeShown && !PopupManager.IsGameplayActive && _completedAlbum == null;

    /// <summary>Stars still buy chests.</summary>
    public bool IsStarStoreOpen => IsActive || (IsCollectionFinished && _record is { IsStarted: true, IsFinishedCompletely: false });

    public Payment Settle()
    {
        if (!IsCollectionFinished)
            FinishCollection(FeatureEndType.TimeOut);
        return new([]);
    }

    public void SayGoodbye(Payment paid) => PopupManager.Open<CardCollectionMainPopup>(popup => popup.Initialize(this), byItself: true);

    /// <summary>The player has seen how it ended. Packs that no other album will take are exchanged.</summary>
    public void FinishCompletely()
    {
        if (IsStarted)
            AlbumEntity.IsFinishedCompletely = true;
        IsInitialized = false;
        _manager.SetActiveCollection();
        new Payment(_manager.ExchangePacks()).ShowWhenFree(new() { Title = "key_offer_gifts_arrive" }).Forget();
        SaveBoard();
    }
}
