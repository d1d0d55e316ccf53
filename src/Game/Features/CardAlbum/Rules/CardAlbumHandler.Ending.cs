namespace RibbonRoom;

// An album that is over says goodbye with its book, whose star shop stays open until she closes it.
public sealed partial class CardAlbumHandler : IEventRunHandler
{
    public EventRun EventRun =>
        IsCurrentAlbum && IsAlbumFinished ? new(0, AlbumEntity.IsStarted, AlbumEntity.IsFinishedCompletely) : default;

    public bool CanShowEndPopup => CurrentGame.IsHomeScreenSelected && !CurrentGame.IsBoardShown && _unshownAlbumRewards == null;

    /// <summary>Stars still buy chests.</summary>
    public bool IsStarStoreOpen => IsActive || (IsAlbumFinished && _albumEntity is { IsStarted: true, IsFinishedCompletely: false });

    public GrantedRewards ClaimRemainingRewards() => new([]);

    public void ShowEndPopup(GrantedRewards remainingRewards) =>
        PopupManager.Open<CardAlbumMainPopup>(popup => popup.Initialize(this), isAutomatic: true);

    /// <summary>The player has seen how it ended.</summary>
    public void MarkFinishedCompletely()
    {
        AlbumEntity.IsFinishedCompletely = true;
        _manager.UpdateCurrentAlbum();
        SaveBoard();
    }
}
