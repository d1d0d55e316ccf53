namespace RibbonRoom;

/// <summary>The identity of a player who has logged in to a platform such as Google or Facebook.</summary>
/// <param name="Id">The player's id on the platform. It is not secret.</param>
/// <param name="LoginToken">The token that proves the login to the backend. Empty for a developer's login.</param>
public sealed record PlatformUser(string Id, string LoginToken);

/// <summary>Links the player's save to an account, so that the player can continue on other devices.</summary>
public sealed class AccountLinkController
{
    /// <summary>
    /// The name of the setting with which a developer logs in without a platform. Everybody who enters the same id uses the same account.
    /// </summary>
    public const string DeveloperLoginIdSettingName = "SocialLoginPlatformUserID";

    private const string AccountLinkSaveKey = "CorvaneAuthController",
        SocialLoginErrorType = "social_login";

    private const float GameRestartDelaySeconds = 1.5f;

    private readonly PlatformPlugin<Func<AuthType, Task<PlatformUser?>>> _platformLogin = new(() => PlatformServices.Current.LoginFunction);

    /// <summary>True if the player can link an account on this device.</summary>
    public static bool CanLinkAccount =>
        App.IsDeveloperMode || (BackendApiConfig.IsBackendConfigured && PlatformServices.Current.LoginFunction != null);

    public AccountLinkEntity? AccountLinkEntity { get; private set; }

    public bool IsAccountLinked => AccountLinkEntity?.IsAnonymous() == false;

    /// <summary>The token that proves the last platform login to the backend. It is never saved.</summary>
    public string PlatformLoginToken { get; private set; } = "";

    /// <summary>
    /// True if the account was linked or unlinked, so that the game must restart. Until then, the game saves nothing, because it could
    /// overwrite a different save that is already stored.
    /// </summary>
    public bool IsGameRestartDue { get; private set; }

    /// <summary>The id of the account that owns the player's purchases. It is kept after unlinking. Null before the first login.</summary>
    public string? AccountIdForPurchases => IsAccountLinked ? LinkedAccount.Id : AccountLinkEntity?.DeletedUserID;

    public bool ShouldShowLostAccountLinkMessage => CanLinkAccount && AccountLinkEntity is { IsLossUntold: true };

    private (AuthType Kind, string Id) LinkedAccount =>
        (AccountLinkEntity!.AuthType, AccountLinkEntity.GetPlatformUserID(AccountLinkEntity.AuthType));

    private static GameRoot GameRoot => GameRoot.Instance;

    public void Initialize(string deviceID)
    {
        IsGameRestartDue = false;
        AccountLinkEntity = StoredSaves.LoadSave<AccountLinkEntity>(AccountLinkSaveKey);
        if (AccountLinkEntity != null)
        {
            MigrateAccountOfOlderGameVersion(AccountLinkEntity);
            return;
        }
        AccountLinkEntity = new() { AuthType = AuthType.PASSWORD, EmailUserID = deviceID };
        SaveAccountLink();
    }

    /// <summary>True if the player still uses this account. Otherwise, responses to earlier requests must be ignored.</summary>
    public bool IsCurrentAccount(AccountLinkEntity? account) => account == AccountLinkEntity && !IsGameRestartDue;

    /// <summary>Removes the link to the account after the backend has lost it.</summary>
    public void RemoveAccountLinkLostByBackend()
    {
        if (!IsAccountLinked)
            return;
        ClearAccountLink();
        AccountLinkEntity!.IsLossUntold = true;
        SaveAccountLink();
    }

    public void ClearPendingLostAccountLinkMessage()
    {
        AccountLinkEntity!.IsLossUntold = false;
        SaveAccountLink();
    }

    /// <summary>Returns the name of the login platform as players know it.</summary>
    public static string GetLoginPlatformName(AuthType authType) =>
        authType switch
        {
            AuthType.PASSWORD => "Anonymous",
            AuthType.PLAYGAMES => "Google",
            AuthType.FACEBOOK => "Facebook",
            AuthType.APPLE => "Apple",
            _ => "",
        };

    /// <summary>
    /// Returns false if the login or the link failed. If the account already has a save from another device, the game may continue with
    /// that save.
    /// </summary>
    public async Task<bool> LogInAndLinkAccount(AuthType authType)
    {
        var user = await LogIn(authType);
        if (user == null)
            return false;
        PlatformLoginToken = user.LoginToken;
        var isLinked = await RequestAccountLinkChange(authType, user.Id, isLogout: false);
        if (!isLinked)
            return false;
        ReportAccountLinkChange(authType, user.Id, isLogin: true);
        return true;
    }

    private async Task<PlatformUser?> LogIn(AuthType authType)
    {
        if (PlatformServices.Current.LoginFunction == null)
            return CreateDeveloperUser(authType);
        var user = await BackendRequestRunner.WaitForPlayerOnWebPageAndKeepSpinner(
            _platformLogin.CallPluginAndLogErrors(login => login(authType))
        );
        if (!string.IsNullOrWhiteSpace(user?.Id))
            return user;
        ReportError(GetLoginPlatformName(authType).ToLowerInvariant(), "LogInWithReadPermissions: Cancelled");
        return null;
    }

    public async Task<bool> UnlinkAccount()
    {
        // The backend no longer knew the link, so there is nothing to unlink. The player needs no message about the lost link, because the
        // account should be unlinked anyway.
        if (!IsAccountLinked)
        {
            ClearPendingLostAccountLinkMessage();
            return true;
        }
        var (kind, id) = LinkedAccount;
        var isUnlinked = await RequestAccountLinkChange(kind, id, isLogout: true);
        if (!isUnlinked)
            return false;
        ReportAccountLinkChange(kind, id);
        return true;
    }

    /// <summary>
    /// Unlinks the account and deletes the player's data on the backend. Returns true if the backend has deleted it. The save on this
    /// device is kept.
    /// </summary>
    public async Task<bool> DeleteAccount()
    {
        if (IsAccountLinked)
        {
            var (linkedKind, linkedId) = LinkedAccount;
            var isUnlinked = await RequestAccountLinkChange(linkedKind, linkedId, isLogout: true);
            if (!isUnlinked)
                return false;
        }
        var (ownerKind, ownerId) = AccountLinkEntity!.GetOwnerOfCloudSave();
        var isDeleted = await DeleteCloudSave(ownerKind, ownerId);
        if (!isDeleted)
            return false;
        ClearPendingLostAccountLinkMessage();
        return true;
    }

    private async Task<bool> DeleteCloudSave(AuthType cloudSaveAuthType, string cloudSaveUserId)
    {
        var mayHaveSharedSave = cloudSaveAuthType != AuthType.NONE;
        var isDeleted = await GameRoot.CloudSaves.DeleteCloudData(
            mayHaveSharedSave ? cloudSaveAuthType : AuthType.PASSWORD,
            cloudSaveUserId
        );
        if (isDeleted && mayHaveSharedSave)
            ReportAccountLinkChange(cloudSaveAuthType, cloudSaveUserId, isAccountDeletion: true);
        return isDeleted;
    }

    /// <summary>
    /// Restarts the game with the save of the linked account, after a delay in which the player can read the success message.
    /// </summary>
    public static async Task RestartGameAfterDelay()
    {
        using var inputBlock = InputBlocker.Block();
        await Async.DelayInRealTime(GameRestartDelaySeconds, GameRoot.DestroyToken);
        GameRoot.GameRestart.RestartApp();
    }

    private static void MigrateAccountOfOlderGameVersion(AccountLinkEntity account)
    {
        if (account.LastUserID == null)
            return;
        // Older versions only had the Facebook login, so they did not save the type of the account.
        if (account.DeletedAuthType == AuthType.NONE)
        {
            SetOwnerOfCloudSave(account, AuthType.FACEBOOK, account.LastUserID);
        }
        // Older versions also saved the account id if the login failed.
        var wasNeverLinked = account is { PlayGamesUserID: null, FacebookUserID: null, AppleUserID: null };
        account.LastUserID = wasNeverLinked ? null : account.DeletedUserID;
    }

    private static void ReportAccountLinkChange(
        AuthType authType,
        string platformUserId,
        bool isLogin = false,
        bool isAccountDeletion = false
    ) =>
        EventBus<AnalyticsEvents.AccountLinkChanged>.Raise(
            new(isAccountDeletion, isLogin, platformUserId, GetLoginPlatformName(authType), CurrentGame.Player!)
        );

    private static void ReportError(string location, string message) =>
        EventBus<AnalyticsEvents.ErrorOccurred>.Raise(new(SocialLoginErrorType, location, message, 0));

    private async Task<bool> RequestAccountLinkChange(AuthType authType, string platformUserID, bool isLogout)
    {
        SaveOwnerOfCloudSaveInCaseResponseIsLost(authType, platformUserID);
        var response = await GameRoot.CloudSaves.LinkOrUnlinkAccount(isLogout, platformUserID, authType);
        var isAnswered = response != null;
        LogManager.Log($"SendSocialLoginChangeRequest result: {isAnswered}");
        if (!isAnswered)
        {
            ReportError("ourapi", "SocialLogin: response unsuccessful");
            return false;
        }
        SaveAccountLinkChange(authType, platformUserID, isLogout);
        return true;
    }

    private void SaveOwnerOfCloudSaveInCaseResponseIsLost(AuthType authType, string platformUserID)
    {
        var account = AccountLinkEntity!;
        var isFirstLinkAttempt = account.GetOwnerOfCloudSave().AuthType == AuthType.NONE;
        if (isFirstLinkAttempt)
            SetOwnerOfCloudSave(account, authType, platformUserID);
        SaveAccountLink();
    }

    private void SaveAccountLinkChange(AuthType authType, string platformUserID, bool isLogout)
    {
        var account = AccountLinkEntity!;
        if (isLogout)
            ClearAccountLink();
        else
        {
            account.LinkPlatformUser(authType, platformUserID);
            SetOwnerOfCloudSave(account, authType, platformUserID);
            account.LastUserID = platformUserID;
        }
        account.IsLossUntold = false;
        IsGameRestartDue = true;
        SaveAccountLink();
    }

    private static void SetOwnerOfCloudSave(AccountLinkEntity account, AuthType authType, string platformUserID)
    {
        account.DeletedAuthType = authType;
        account.DeletedUserID = platformUserID;
    }

    private void ClearAccountLink()
    {
        AccountLinkEntity!.AuthType = AuthType.PASSWORD;
        AccountLinkEntity.ClearPlatformUserIds();
    }

    private static PlatformUser? CreateDeveloperUser(AuthType authType)
    {
        var id = App.IsDeveloperMode ? AppSettings.Get(DeveloperLoginIdSettingName) : "";
        if (string.IsNullOrWhiteSpace(id))
        {
            LogManager.LogWarning("CorvaneAuth: Social Login Platform ID can not be empty");
            return null;
        }
        return new($"com.{GetLoginPlatformName(authType).ToLowerInvariant()}_{id}", "");
    }

    private void SaveAccountLink() =>
        StoredSaves.ReplaceSaveOnDisk(AccountLinkSaveKey, JsonUtils.SerializeWithRetries(AccountLinkEntity!), disablesFurtherSaving: false);
}
