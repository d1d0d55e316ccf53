namespace RibbonRoom;

/// <summary>A player as a platform knows her.</summary>
/// <param name="Id">It is saved, and no secret.</param>
/// <param name="Token">What the platform gives out to prove her login to a server; empty for a developer's.</param>
public sealed record PlatformUser(string Id, string Token);

/// <summary>Links the player's game to an account, so that her other devices go on with it.</summary>
public sealed class AccountController
{
    /// <summary>Stands in for a platform's login while the game is developed: whoever names the same id has the same account.</summary>
    public const string DeveloperIdSetting = "SocialLoginPlatformUserID";

    private const string AuthenticationStoreKey = "CorvaneAuthController",
        SocialLoginErrorType = "social_login";

    private const float SecondsBeforeRestart = 1.5f;

    private readonly PlatformPlugin<Func<AuthType, Task<PlatformUser?>>> _platformLogin = new(() => PlatformLogin);

    /// <summary>A build for a platform brings its login here. It answers who the player is there, or nothing when she has cancelled.</summary>
    public static Func<AuthType, Task<PlatformUser?>>? PlatformLogin { get; set; }

    /// <summary>Whether there is anything to link to.</summary>
    public static bool CanLink => App.IsDeveloper || (ApiConfig.HasServer && PlatformLogin != null);

    public AuthenticationEntity? AuthenticationEntity { get; private set; }

    /// <summary>The player shares this game with her other devices.</summary>
    public bool IsLinked => AuthenticationEntity?.IsAnonymous() == false;

    /// <summary>Proves the last login to the backend. It is never saved.</summary>
    public string PlatformToken { get; private set; } = "";

    /// <summary>
    /// The account was linked or unlinked. The record on the disk may be another one than that in play, of which nothing more is saved: so the
    /// game starts anew, whatever else has failed.
    /// </summary>
    public bool IsRestartDue { get; private set; }

    /// <summary>Whose all is that she buys: also after the link has ended, for she may come back to it. None before the first login.</summary>
    public string? AccountID => IsLinked ? LinkedAccount.Id : AuthenticationEntity?.DeletedUserID;

    /// <summary>The backend has forgotten the link, and she can be told so.</summary>
    public bool IsLinkLossMessageDue => CanLink && AuthenticationEntity is { IsLossUntold: true };

    private (AuthType Kind, string Id) LinkedAccount =>
        (AuthenticationEntity!.AuthType, AuthenticationEntity.GetPlatformUserID(AuthenticationEntity.AuthType));

    private static MasterController Master => MasterController.Instance;

    public void Initialize(string deviceID)
    {
        IsRestartDue = false;
        AuthenticationEntity = JsonUtils.Load<AuthenticationEntity>(AuthenticationStoreKey);
        if (AuthenticationEntity != null)
        {
            UpdateAccountOfOlderVersion(AuthenticationEntity);
            return;
        }
        AuthenticationEntity = new() { AuthType = AuthType.PASSWORD, EmailUserID = deviceID };
        Save();
    }

    /// <summary>Whether the game is still linked as it was then. What it has asked before concerns it no more.</summary>
    public bool IsCurrentAccount(AuthenticationEntity? account) => account == AuthenticationEntity && !IsRestartDue;

    /// <summary>The backend knows of no such link, and shares nothing. So she can link the game again.</summary>
    public void RemoveLostLink()
    {
        if (!IsLinked)
            return;
        ClearLink();
        AuthenticationEntity!.IsLossUntold = true;
        Save();
    }

    public void MarkLinkLossShown()
    {
        AuthenticationEntity!.IsLossUntold = false;
        Save();
    }

    /// <summary>As players know the account.</summary>
    public static string GetLoginTypeName(AuthType authType) =>
        authType switch
        {
            AuthType.PASSWORD => "Anonymous",
            AuthType.PLAYGAMES => "Google",
            AuthType.FACEBOOK => "Facebook",
            AuthType.APPLE => "Apple",
            _ => "",
        };

    /// <summary>Answers whether the account is linked. The game that then goes on may be the one of another device.</summary>
    public async Task<bool> Login(AuthType authType)
    {
        var user =
            PlatformLogin != null
                ? await BackendWaitIndicator.WaitForWebPage(_platformLogin.CallAndLogErrors(login => login(authType)))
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
        // She still sees a link that the backend has just forgotten, and wants none.
        if (!IsLinked)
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

    /// <summary>Unlinks, and has the backend forget the player; answers whether it did. Her game on this machine goes on.</summary>
    public async Task<bool> DeleteAccount()
    {
        var account = AuthenticationEntity!;
        if (IsLinked)
        {
            var (linkedKind, linkedId) = LinkedAccount;
            var isUnlinked = await RequestLinkChange(linkedKind, linkedId, isLogout: true);
            if (!isUnlinked)
                return false;
        }
        var (kind, id) = (account.DeletedAuthType, account.DeletedUserID ?? "");
        var wasLinked = kind != AuthType.NONE;
        var isDeleted = await Master.ClearCloudData(wasLinked ? kind : AuthType.PASSWORD, id);
        if (!isDeleted)
            return false;
        if (wasLinked)
            ReportLinkChange(kind, id, isDelete: true);
        account.IsLossUntold = false;
        Save();
        return true;
    }

    /// <summary>The game starts anew with whatever record the account has brought, once the player has seen that it worked.</summary>
    public static async Task RestartAfterDelay()
    {
        using var hold = ScreenInput.Block();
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
        // They also saved the account of a login that failed.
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
        if (account.DeletedAuthType == AuthType.NONE)
            (account.DeletedAuthType, account.DeletedUserID) = (authType, platformUserID);
        Save();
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
        Save();
    }

    private void ClearLink()
    {
        AuthenticationEntity!.AuthType = AuthType.PASSWORD;
        AuthenticationEntity.ClearSocialPlatformIDs();
    }

    private static PlatformUser? CreateDeveloperUser(AuthType authType)
    {
        var id = App.IsDeveloper ? Settings.Get(DeveloperIdSetting) : "";
        if (string.IsNullOrWhiteSpace(id))
        {
            LogManager.LogWarning("CorvaneAuth: Social Login Platform ID can not be empty");
            return null;
        }
        return new($"com.{GetLoginTypeName(authType).ToLowerInvariant()}_{id}", "");
    }

    private void Save() =>
        JsonUtils.ReplaceSaveAndFlush(AuthenticationStoreKey, JsonUtils.SerializeWithRetries(AuthenticationEntity!), lockSave: false);
}
