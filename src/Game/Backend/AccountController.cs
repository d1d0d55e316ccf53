namespace RibbonRoom;

/// <summary>The player's identity on a platform.</summary>
/// <param name="Id">The player's id on the platform. It is saved and is not secret.</param>
/// <param name="Token">Proves the login to the backend. Empty for a developer's login.</param>
public sealed record PlatformUser(string Id, string Token);

/// <summary>Links the player's save to an account, so that the player can continue on other devices.</summary>
public sealed class AccountController
{
    /// <summary>Replaces a platform's login during development. Everybody who enters the same id uses the same account.</summary>
    public const string DeveloperIdSetting = "SocialLoginPlatformUserID";

    private const string AuthenticationStoreKey = "CorvaneAuthController",
        SocialLoginErrorType = "social_login";

    private const float SecondsBeforeRestart = 1.5f;

    private readonly PlatformPlugin<Func<AuthType, Task<PlatformUser?>>> _platformLogin = new(() => PlatformLogin);

    /// <summary>
    /// The login of the platform that the game was built for. Returns the player's identity, or null if the player cancelled.
    /// </summary>
    public static Func<AuthType, Task<PlatformUser?>>? PlatformLogin { get; set; }

    /// <summary>True if there is an account type that the player could link.</summary>
    public static bool CanLinkAccount => App.IsDeveloperMode || (ApiConfig.IsBackendConfigured && PlatformLogin != null);

    public AuthenticationEntity? AuthenticationEntity { get; private set; }

    /// <summary>True if the player shares the save with other devices.</summary>
    public bool IsAccountLinked => AuthenticationEntity?.IsAnonymous() == false;

    /// <summary>The token of the last platform login, which proves that login to the backend. It is never saved.</summary>
    public string PlatformToken { get; private set; } = "";

    /// <summary>
    /// True if the account was linked or unlinked. The game then restarts even if another step failed: the stored save may be a different
    /// one, and nothing more is saved until the restart.
    /// </summary>
    public bool IsRestartDue { get; private set; }

    /// <summary>
    /// The account that owns the player's purchases. It stays the same after unlinking, because the player may link the account again. Null
    /// before the first login.
    /// </summary>
    public string? AccountID => IsAccountLinked ? LinkedAccount.Id : AuthenticationEntity?.DeletedUserID;

    /// <summary>True if the backend no longer knows the link and the player has not been informed yet.</summary>
    public bool IsLinkLossMessageDue => CanLinkAccount && AuthenticationEntity is { IsLossUntold: true };

    private (AuthType Kind, string Id) LinkedAccount =>
        (AuthenticationEntity!.AuthType, AuthenticationEntity.GetPlatformUserID(AuthenticationEntity.AuthType));

    private static MasterController Master => MasterController.Instance;

    public void Initialize(string deviceID)
    {
        IsRestartDue = false;
        AuthenticationEntity = JsonUtils.LoadSave<AuthenticationEntity>(AuthenticationStoreKey);
        if (AuthenticationEntity != null)
        {
            UpdateAccountOfOlderVersion(AuthenticationEntity);
            return;
        }
        AuthenticationEntity = new() { AuthType = AuthType.PASSWORD, EmailUserID = deviceID };
        SaveAccount();
    }

    /// <summary>
    /// True if this is still the player's account. Responses to requests that were sent for an earlier account must be ignored.
    /// </summary>
    public bool IsCurrentAccount(AuthenticationEntity? account) => account == AuthenticationEntity && !IsRestartDue;

    /// <summary>Removes a link that the backend no longer knows, so that the player can link the account again.</summary>
    public void RemoveLostLink()
    {
        if (!IsAccountLinked)
            return;
        ClearLink();
        AuthenticationEntity!.IsLossUntold = true;
        SaveAccount();
    }

    public void MarkLinkLossShown()
    {
        AuthenticationEntity!.IsLossUntold = false;
        SaveAccount();
    }

    /// <summary>Returns the name of the login as players know it.</summary>
    public static string GetLoginTypeName(AuthType authType) =>
        authType switch
        {
            AuthType.PASSWORD => "Anonymous",
            AuthType.PLAYGAMES => "Google",
            AuthType.FACEBOOK => "Facebook",
            AuthType.APPLE => "Apple",
            _ => "",
        };

    /// <summary>
    /// Logs in and links the account. Returns false if that failed. After a login, the game may continue with the save of another device.
    /// </summary>
    public async Task<bool> Login(AuthType authType)
    {
        var user =
            PlatformLogin != null
                ? await BackendWaitIndicator.WaitForWebPageOrCancel(_platformLogin.CallAndLogErrors(login => login(authType)))
                : CreateDeveloperUser(authType);
        if (user == null || string.IsNullOrWhiteSpace(user.Id))
        {
            if (PlatformLogin != null)
                ReportError(GetLoginTypeName(authType).ToLowerInvariant(), "LogInWithReadPermissions: Cancelled");
            return false;
        }
        PlatformToken = user.Token;
        var isLinked = await RequestLinkChange(authType, user.Id, isLogout: false);
        if (!isLinked)
            return false;
        ReportLinkChange(authType, user.Id, isLogin: true);
        return true;
    }

    public async Task<bool> UnlinkPlatform()
    {
        // The backend no longer knows this link. The player still saw it and wants to remove it, so there is nothing left to unlink.
        if (!IsAccountLinked)
        {
            MarkLinkLossShown();
            return true;
        }
        var (kind, id) = LinkedAccount;
        var isUnlinked = await RequestLinkChange(kind, id, isLogout: true);
        if (!isUnlinked)
            return false;
        ReportLinkChange(kind, id);
        return true;
    }

    /// <summary>
    /// Unlinks the account and deletes the player's data on the backend. Returns true if the backend has deleted it. The save on this
    /// device is kept.
    /// </summary>
    public async Task<bool> DeleteAccount()
    {
        var account = AuthenticationEntity!;
        if (IsAccountLinked)
        {
            var (linkedKind, linkedId) = LinkedAccount;
            var isUnlinked = await RequestLinkChange(linkedKind, linkedId, isLogout: true);
            if (!isUnlinked)
                return false;
        }
        var (sharedSaveKind, sharedSaveUserId) = (account.DeletedAuthType, account.DeletedUserID ?? "");
        var mayHaveSharedSave = sharedSaveKind != AuthType.NONE;
        var isDeleted = await Master.ClearCloudData(mayHaveSharedSave ? sharedSaveKind : AuthType.PASSWORD, sharedSaveUserId);
        if (!isDeleted)
            return false;
        if (mayHaveSharedSave)
            ReportLinkChange(sharedSaveKind, sharedSaveUserId, isDelete: true);
        account.IsLossUntold = false;
        SaveAccount();
        return true;
    }

    /// <summary>
    /// Restarts the game with the save of the linked account, after a delay in which the player can read the success message.
    /// </summary>
    public static async Task RestartAfterDelay()
    {
        using var inputBlock = ScreenInput.Block();
        await Async.DelayInRealTime(SecondsBeforeRestart, Master.DestroyToken);
        Master.RestartApp();
    }

    private static void UpdateAccountOfOlderVersion(AuthenticationEntity account)
    {
        if (account.LastUserID == null)
            return;
        // Older versions only had the Facebook login, and did not save its kind.
        if (account.DeletedAuthType == AuthType.NONE)
        {
            account.DeletedAuthType = AuthType.FACEBOOK;
            account.DeletedUserID = account.LastUserID;
        }
        // Older versions also saved the account of a login that failed.
        var wasNeverLinked = account is { PlayGamesUserID: null, FacebookUserID: null, AppleUserID: null };
        account.LastUserID = wasNeverLinked ? null : account.DeletedUserID;
    }

    private static void ReportLinkChange(AuthType kind, string id, bool isLogin = false, bool isDelete = false) =>
        EventBus<ReportEvents.SocialLoginChanged>.Raise(new(isDelete, isLogin, id, GetLoginTypeName(kind), CurrentGame.Player!));

    private static void ReportError(string place, string message) =>
        EventBus<ReportEvents.ErrorOccurred>.Raise(new(SocialLoginErrorType, place, message, 0));

    private async Task<bool> RequestLinkChange(AuthType authType, string platformUserID, bool isLogout)
    {
        var account = AuthenticationEntity!;
        var isFirstLinkAttempt = account.DeletedAuthType == AuthType.NONE;
        if (isFirstLinkAttempt)
            (account.DeletedAuthType, account.DeletedUserID) = (authType, platformUserID);
        SaveAccount();
        var response = await Master.ChangeAccountLink(isLogout, platformUserID, authType);
        var isAnswered = response != null;
        LogManager.Log($"SendSocialLoginChangeRequest result: {isAnswered}");
        if (!isAnswered)
        {
            ReportError("ourapi", "SocialLogin: response unsuccessful");
            return false;
        }
        SaveLinkChange(authType, platformUserID, isLogout);
        return true;
    }

    private void SaveLinkChange(AuthType authType, string platformUserID, bool isLogout)
    {
        if (isLogout)
            ClearLink();
        else
        {
            AuthenticationEntity!.SetSocialPlatformID(authType, platformUserID);
            (AuthenticationEntity.DeletedAuthType, AuthenticationEntity.DeletedUserID) = (authType, platformUserID);
            AuthenticationEntity.LastUserID = platformUserID;
        }
        AuthenticationEntity!.IsLossUntold = false;
        IsRestartDue = true;
        SaveAccount();
    }

    private void ClearLink()
    {
        AuthenticationEntity!.AuthType = AuthType.PASSWORD;
        AuthenticationEntity.ClearSocialPlatformIDs();
    }

    private static PlatformUser? CreateDeveloperUser(AuthType authType)
    {
        var id = App.IsDeveloperMode ? Settings.Get(DeveloperIdSetting) : "";
        if (string.IsNullOrWhiteSpace(id))
        {
            LogManager.LogWarning("CorvaneAuth: Social Login Platform ID can not be empty");
            return null;
        }
        return new($"com.{GetLoginTypeName(authType).ToLowerInvariant()}_{id}", "");
    }

    private void SaveAccount() =>
        JsonUtils.ReplaceSaveAndFlush(AuthenticationStoreKey, JsonUtils.SerializeWithRetries(AuthenticationEntity!), lockSave: false);
}
