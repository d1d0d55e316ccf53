namespace RibbonRoom;

// Notifications at the start of the album, and several times before its end.
public sealed partial class CardAlbum : ISystemNotificationHandler
{
    private const long MsPerHalfHour = DateUtils.MsPerHour / 2;

    /// <summary>Contains the album's id, because two albums can have notifications at the same time.</summary>
    public string NotificationKeyPrefix => $"{RewardReasonPrefixForAnalytics}{ID}_";

    public IEnumerable<FeatureNotification> GetNotifications()
    {
        // Players below the unlock level would not understand these notifications.
        var isKnownToPlayer = IsStarted || _player.User.Level >= AlbumConfig.UnlockLevel;
        if (!_content.IsAvailable || !isKnownToPlayer || AlbumState == CardAlbumState.Finished)
            return [];
        long[] times =
        [
            AlbumConfig.StartTime + 12 * DateUtils.MsPerHour + MsPerHalfHour,
            AlbumConfig.EndTime - 25 * DateUtils.MsPerDay + MsPerHalfHour,
            AlbumConfig.EndTime - 21 * DateUtils.MsPerDay + MsPerHalfHour,
            AlbumConfig.EndTime - 14 * DateUtils.MsPerDay + MsPerHalfHour,
            AlbumConfig.EndTime - 7 * DateUtils.MsPerDay + MsPerHalfHour,
            AlbumConfig.EndTime - 3 * DateUtils.MsPerDay + MsPerHalfHour,
            AlbumConfig.EndTime - 8 * DateUtils.MsPerHour - MsPerHalfHour,
        ];
        return times.Select(
            (time, index) =>
                new FeatureNotification(GetAlbumText($"key_notif_title_{index}"), GetAlbumText($"key_notif_desc_{index}"), time)
        );
    }
}
