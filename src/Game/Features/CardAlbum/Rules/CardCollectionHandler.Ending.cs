namespace RibbonRoom;

// An album that is over says goodbye with its book, whose star shop stays open until she closes it.
public sealed partial class CardCollectionHandler : IEventRunHandler
{
    public EventRun Turn => IsShown && IsCollectionFinished ? new(0, AlbumEntity.IsStarted, AlbumEntity.IsFinishedCompletely) : default;

    public bool CanSayGoodbye => CurrentGame.IsHomeChosen && !CurrentGame.IsBoardShown && _completedAlbum == null;

    /// <summary>Stars still buy chests.</summary>
    public bool IsStarStoreOpen => IsActive || (IsCollectionFinished && _record is { IsStarted: true, IsFinishedCompletely: false });

    public GrantedRewards Settle() => new([]);

    public void SayGoodbye(GrantedRewards paid) => PopupManager.Open<CardCollectionMainPopup>(popup => popup.Initialize(this), byItself: true);

    /// <summary>The player has seen how it ended.</summary>
    public void FinishCompletely()
    {
        AlbumEntity.IsFinishedCompletely = true;
        _manager.Look();
        SaveBoard();
    }
}
