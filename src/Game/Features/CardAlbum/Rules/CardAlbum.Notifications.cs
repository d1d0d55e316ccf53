namespace RibbonRoom;

// Notifications at the start of the album, and several times before its end.
public sealed partial class CardAlbum : ISystemNotificationHandler
{
    private const long MsPerHalfHour = DateUtils.MsPerHour / 2;

    public bool HasNotificationToSchedule() =>
        _content.IsAvailable
        // Players below the unlock level would not understand these notifications.
        && (IsStarted || _player.User.Level >= AlbumConfig.UnlockLevel)
        && AlbumState != CardAlbumState.Finished;

    public int GetNotificationCount() => 7;

    public string GetNotificationTitleKey(int index) => $"key_notif_title_{index}";

    public string GetNotificationDescriptionKey(int index) => $"key_notif_desc_{index}";

    public string GetNotificationTitle(int notificationIndex) => GetAlbumText(GetNotificationTitleKey(notificationIndex));

    public string GetNotificationDescription(int notificationIndex) => GetAlbumText(GetNotificationDescriptionKey(notificationIndex));

    public long GetNotificationTimeInUnixSeconds(int notificationIndex) =>
        notificationIndex switch
        {
            0 => AlbumConfig.StartTime + 12 * DateUtils.MsPerHour + MsPerHalfHour,
            1 => AlbumConfig.EndTime - 25 * DateUtils.MsPerDay + MsPerHalfHour,
            2 => AlbumConfig.EndTime - 21 * DateUtils.MsPerDay + MsPerHalfHour,
            3 => AlbumConfig.EndTime - 14 * DateUtils.MsPerDay + MsPerHalfHour,
            4 => AlbumConfig.EndTime - 7 * DateUtils.MsPerDay + MsPerHalfHour,
            5 => AlbumConfig.EndTime - 3 * DateUtils.MsPerDay + MsPerHalfHour,
            6 => AlbumConfig.EndTime - 8 * DateUtils.MsPerHour - MsPerHalfHour,
            _ => 0,
        } / 1000;

    /// <summary>
    /// Returns the tag of the album's notifications. It contains the album's id, because two albums can have notifications at the same
    /// time.
    /// </summary>
    public string GetNotificationKeyPrefix() => $"{RewardReasonPrefixForAnalytics}{ID}_";

    public bool UsesLocalTimeForNotifications() => false;
}
