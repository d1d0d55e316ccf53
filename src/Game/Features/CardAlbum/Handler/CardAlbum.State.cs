namespace RibbonRoom;

public enum CardAlbumState
{
    BeforeStart,

    /// <summary>The player's level is too low even for the teaser.</summary>
    ActiveNonEligible,
    ActiveEligiblyOnlyTeaser,

    /// <summary>The player may start the album.</summary>
    StartTime,
    Active,
    Finished,
}

// Tells whether the album is announced, can be started, is active or is over for this player.
public sealed partial class CardAlbum
{
    /// <summary>The state of the album. It is calculated on each call, because the clock and the save may change at any time.</summary>
    public CardAlbumState AlbumState
    {
        get
        {
            long now = DateUtils.GetCurrentUnixMilliseconds();
            int playerLevel = _player.User.Level;
            if (!_content.IsAvailable)
                return CardAlbumState.BeforeStart;
            if (AlbumConfig.EndedBefore(now))
                return CardAlbumState.Finished;
            if (IsStarted)
                return AlbumEntity.IsAlbumRewardTaken ? CardAlbumState.Finished : CardAlbumState.Active;
            if (AlbumConfig.StartsAfter(now) || IsPlayerClockAheadOfServer)
                return CardAlbumState.BeforeStart;
            if (playerLevel < AlbumConfig.TeaserLevel)
                return CardAlbumState.ActiveNonEligible;
            return playerLevel < AlbumConfig.UnlockLevel ? CardAlbumState.ActiveEligiblyOnlyTeaser : CardAlbumState.StartTime;
        }
    }

    public override bool IsActive => AlbumState == CardAlbumState.Active;

    public bool IsStarted => _albumEntity is { IsStarted: true };

    public bool IsAlbumFinished => AlbumState == CardAlbumState.Finished;

    /// <summary>True if there is a teaser, an active album or an ended album to show.</summary>
    internal bool ShouldShowAlbum =>
        AlbumState switch
        {
            CardAlbumState.BeforeStart or CardAlbumState.ActiveNonEligible => false,
            CardAlbumState.Finished => _albumEntity is { IsStarted: true, IsFinishedCompletely: false },
            _ => true,
        };

    /// <summary>For the log: why the album is not shown.</summary>
    internal string ReasonAlbumNotShown =>
        _albumEntity == null ? "no entity"
        : !_content.IsAvailable ? $"no addressable. Label={ContentPackLabel}"
        : IsAlbumFinished && !IsStarted ? "Finished+NotStarted"
        : $"state={AlbumState} finished={_albumEntity.IsFinishedCompletely}";

    /// <summary>True if the player has started this album, but its content is no longer installed.</summary>
    internal bool IsContentMissing => !_content.IsAvailable && _albumEntity is { IsStarted: true, IsFinishedCompletely: false };
}
