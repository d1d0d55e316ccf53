namespace RibbonRoom;

// When an album is over, its main popup opens one last time. The star store stays open until this popup is closed.
public sealed partial class CardAlbum : IEventRunHandler
{
    public EventRun EventRun =>
        IsCurrentAlbum && IsAlbumFinished ? new(0, AlbumEntity.IsStarted, AlbumEntity.IsFinishedCompletely) : default;

    public bool CanShowEndPopup => CurrentGame.IsHomeScreenSelected && !CurrentGame.IsBoardShown && _unshownAlbumRewards == null;

    public void ShowEndPopup(GrantedRewards remainingRewards) =>
        PopupManager.Open<CardAlbumMainPopup>(popup => popup.Initialize(this), isAutomatic: true);

    /// <summary>Called after the player has seen how the album ended.</summary>
    public void MarkAlbumEndSeen()
    {
        AlbumEntity.IsFinishedCompletely = true;
        _manager.UpdateCurrentAlbum();
        SavePlayerData();
    }
}
