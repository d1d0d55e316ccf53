namespace RibbonRoom;

/// <summary>The requests to the backend and its responses. Their members have the names that the backend uses.</summary>
public static partial class BackendApiModels
{
    /// <summary>The request that uploads the player's compressed save.</summary>
    public sealed class SaveUploadRequest
    {
        public bool is_init;
        public string corvane_id = "";
        public string password = "";
        public int level;
        public int meta_level;
        public int meta_task_max;
        public int xp;
        public bool is_tester;
        public AuthType auth_type;
        public string platform_uid = "";
        public string? play_games_user_id;
        public string? facebook_user_id;
        public string? apple_user_id;
        public string board = "";

        public SaveUploadRequest() { }

        public SaveUploadRequest(AccountLinkEntity account, PlayerSave? playerSave, string compressedSave, bool isGameStart)
        {
            is_init = isGameStart;
            corvane_id = Installation.DeviceId;
            password = GetAccountPassword(corvane_id);
            level = playerSave?.User.Level ?? 1;
            meta_level = playerSave?.Meta.MetaLevel ?? 1;
            meta_task_max = playerSave?.Meta.GetHighestCompletedMakeoverTaskNumber() ?? 0;
            xp = playerSave?.User.TotalXP ?? 0;
            is_tester = Installation.IsTester();
            auth_type = account.AuthType;
            (play_games_user_id, facebook_user_id, apple_user_id) = (account.PlayGamesUserID, account.FacebookUserID, account.AppleUserID);
            platform_uid = GetPlatformUserId(account);
            board = compressedSave;
        }

        /// <summary>Returns the id of the linked account, or an empty text if no account is linked.</summary>
        public static string GetPlatformUserId(AccountLinkEntity account) =>
            account.IsAnonymous() ? "" : account.GetPlatformUserID(account.AuthType);

        public string GetPasswordHash() => GetAccountPassword(password);

        public void SetLinkedAccount(AuthType authType, string? platformUserID)
        {
            (auth_type, platform_uid) = (authType, platformUserID ?? "");
            if (authType == AuthType.PLAYGAMES)
                play_games_user_id = platformUserID;
            else if (authType == AuthType.FACEBOOK)
                facebook_user_id = platformUserID;
            else if (authType == AuthType.APPLE)
                apple_user_id = platformUserID;
        }
    }

    /// <summary>The response to a request to delete the player's data.</summary>
    public sealed class DeleteAccountResponse
    {
        public bool is_success;
    }

    /// <summary>
    /// The response to an uploaded save. If the player has progressed further on another device, it contains the save of that device.
    /// </summary>
    public sealed class SaveUploadResponse
    {
        public bool is_updated;
        public string? new_board_data;
        public bool force_board_update;

        /// <summary>
        /// True if the uploaded save names a linked account, but the backend does not know this link. The save is then not shared with
        /// other devices.
        /// </summary>
        public bool is_link_lost;
        public long time;
        public string? country;
    }
}
