using System.Diagnostics.CodeAnalysis;
using System.Security.Cryptography;
using System.Text;
using static RibbonRoom.BackendApiModels;

namespace RibbonRoom;

/// <summary>Each account and each shared save has its own text file, which is always replaced as a whole.</summary>
public interface IServerFiles
{
    IEnumerable<string> FileNames { get; }

    string? Read(string name);
    void Write(string name, string text);
    void Delete(string name);

    /// <summary>Copies a damaged file, so that its content is kept when the file is replaced.</summary>
    void BackUp(string name);
}

/// <summary>A replacement for the real server that understands the same requests. It also works without a running game.</summary>
public sealed partial class LocalServer(
    IServerFiles files,
    LeaderboardBots bots,
    string secret,
    Func<DateTime> clock,
    Func<string> country,
    Func<string, string> text,
    bool isServerInsideGame = false
)
{
    private const double MillisecondsPerDay = 86_400_000;
    private const string CloudSaveFilePrefix = "save-";

    /// <summary>Creates a server that uses the game's data folder, clock, country and texts.</summary>
    /// <param name="isServerInsideGame">
    /// True if the server runs inside the game. The player can read and write the server's files anyway, so a player who has lost the key
    /// may still sign in.
    /// </param>
    public static LocalServer CreateForDataFolder(bool isServerInsideGame = false) =>
        new(
            new ServerFilesOnDisk(),
            LeaderboardBots.Load(),
            BuildConfig.Instance.BackendSecret,
            () => Device.UtcNow,
            () => Device.Country,
            key => Localizer.GetText(key),
            isServerInsideGame
        );

    private long CurrentTimeMs => DateUtils.ToUnixMilliseconds(clock());

    public HttpResponse RespondToRequest(HttpRequest request)
    {
        var urlParts = request.Url.Split('?', 2);
        var path = urlParts[0];
        var query = urlParts.Length > 1 ? urlParts[1] : "";
        return path.Split('/', StringSplitOptions.RemoveEmptyEntries) switch
        {
            ["user", "save"] => RespondToSaveUpload(request, ParseRequestBody<SaveUploadRequest>(request)),
            ["user", "social", "login"] => LinkAccount(request, ParseRequestBody<SaveUploadRequest>(request)),
            ["user", "social", "logout"] => UnlinkAccount(request, ParseRequestBody<SaveUploadRequest>(request)),
            ["user", "clear"] => DeleteAccount(request, ParseRequestBody<SaveUploadRequest>(request)),
            ["user", "create"] => SignIn(request, ParseRequestBody<SigninRequest>(request), isCreationRequest: true),
            ["user", "login"] => SignIn(request, ParseRequestBody<SigninRequest>(request), isCreationRequest: false),
            ["user", "score", "submit"] => RespondToPlayerLevelReport(request, ParseRequestBody<SigninRequest>(request)),
            ["user", "profile"] => GetProfile(request, ParseRequestBody<ProfileRequest>(request)),
            ["user", "update"] => UpdateProfile(request, ParseRequestBody<AccountUpdateRequest>(request)),
            ["user", "coupon"] => GetCoupons(request, query),
            ["user", "coupon", "use"] => MarkCouponsUsed(request, query),
            ["leaderboard", "limit", var limit] => GetLeaderboard(request, limit, isCountryOnly: false),
            ["leaderboard", "country", _, "limit", var limit] => GetLeaderboard(request, limit, isCountryOnly: true),
            _ => new(404, Error: "Not found"),
        };
    }

    internal void BackdateAccountCreation(string id, int days)
    {
        if (FindAccount(id) is not { } account)
            return;
        account.created -= (long)(days * MillisecondsPerDay);
        SaveAccount(id, account);
    }

    private static T? ParseRequestBody<T>(HttpRequest request)
        where T : class => MissingValueFiller.FillMissingValues(JsonUtils.Deserialize<T>(request.Body ?? ""));

    private static HttpResponse CreateResponse(object body) => new(200, JsonUtils.SerializeWithRetries(body));

    private static HttpResponse CreateErrorResponse(int statusCode = 401) => new(statusCode, Error: "Refused");

    // The file name is a hash, because the id comes from a request and may contain any characters.
    private static string GetAccountFileName(string id) => $"{Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(id)))}.json";

    private LocalServerAccount? FindAccount(string id) => ReadJsonFile<LocalServerAccount>(GetAccountFileName(id));

    /// <summary>
    /// Returns the account if the request contains its token. The id and the password do not prove who sent the request, because the
    /// password is derived from the id.
    /// </summary>
    private LocalServerAccount? FindAuthenticatedAccount(HttpRequest request, string? id)
    {
        if (string.IsNullOrEmpty(id))
            return null;
        var account = FindAccount(id);
        return account != null && account.IsValidToken(GetTokenFromRequest(request)) ? account : null;
    }

    private static string GetTokenFromRequest(HttpRequest request) => request.Headers.GetValueOrDefault("Authorization", "");

    private T? ReadJsonFile<T>(string name)
        where T : class
    {
        if (files.Read(name) is not { } json)
            return null;
        var record = JsonUtils.Deserialize<T>(json);
        if (record == null)
            files.BackUp(name);
        return MissingValueFiller.FillMissingValues(record);
    }

    private void SaveAccount(string id, LocalServerAccount account) =>
        files.Write(GetAccountFileName(id), JsonUtils.SerializeWithRetries(account));

    private bool HasValidPlayerLevelSignature([NotNullWhen(true)] SigninRequest? signInRequest) =>
        !string.IsNullOrEmpty(signInRequest?.corvane_id)
        && PlayerLevelSignature.IsValid(signInRequest.kdw, signInRequest.level, signInRequest.xp, secret);

    // If the account exists but the player has no token, the response that contained the token was lost. The server then accepts the
    // player's key instead.
    private HttpResponse SignIn(HttpRequest request, SigninRequest? signInRequest, bool isCreationRequest)
    {
        if (!HasValidPlayerLevelSignature(signInRequest))
            return CreateErrorResponse(403);
        var key = request.Headers.GetValueOrDefault(BackendClient.AccountKeyHeader, "");
        var account = FindAccount(signInRequest.corvane_id);
        if (account == null)
            return isCreationRequest ? SaveReportedPlayerLevel(signInRequest, CreateAccount(signInRequest, key)) : CreateErrorResponse(404);

        var isAuthenticated = account.IsValidToken(GetTokenFromRequest(request)) || account.IsValidAccountKey(key);
        var asksToReplaceLostKey = isCreationRequest && key != "";
        var canReplaceLostKey = asksToReplaceLostKey && isServerInsideGame;
        if (!isAuthenticated && !canReplaceLostKey)
            return CreateErrorResponse();
        if (key != "")
            account.SetAccountKey(key);
        return SaveReportedPlayerLevel(signInRequest, account);
    }

    private LocalServerAccount CreateAccount(SigninRequest signInRequest, string key)
    {
        var account = LocalServerAccount.Create(signInRequest.password, signInRequest.level, CurrentTimeMs);
        account.SetAccountKey(key);
        return account;
    }

    private HttpResponse RespondToPlayerLevelReport(HttpRequest request, SigninRequest? signInRequest)
    {
        if (!HasValidPlayerLevelSignature(signInRequest))
            return CreateErrorResponse(403);
        var account = FindAuthenticatedAccount(request, signInRequest.corvane_id);
        return account == null ? CreateErrorResponse() : SaveReportedPlayerLevel(signInRequest, account);
    }

    private HttpResponse SaveReportedPlayerLevel(SigninRequest signInRequest, LocalServerAccount account)
    {
        if (account.level < MinPlayerLevelForWelcomeCoupon && signInRequest.level >= MinPlayerLevelForWelcomeCoupon)
            account.coupons.Add(CreateWelcomeCoupon());
        account.level = signInRequest.level;
        account.is_tester = signInRequest.is_tester;
        account.public_id = GetPublicPlayerId(signInRequest.corvane_id);
        SaveAccount(signInRequest.corvane_id, account);
        return CreateResponseWithAccount(signInRequest.corvane_id, account);
    }

    private HttpResponse UpdateProfile(HttpRequest httpRequest, AccountUpdateRequest? request)
    {
        var account = FindAuthenticatedAccount(httpRequest, request?.corvane_id);
        if (account == null)
            return CreateErrorResponse();
        if (request!.display_name is { } name)
        {
            if (IsNameTaken(name, account))
                return CreateErrorResponse(409);
            if (NicknameValidator.FindErrorTextKey(name) != null)
                return CreateErrorResponse(406);
            account.display_name = name;
        }
        account.is_tester = request.is_tester;
        SaveAccount(request.corvane_id, account);
        return CreateResponseWithAccount(request.corvane_id, account);
    }

    private bool IsNameTaken(string name, LocalServerAccount account) =>
        bots.IsBotName(name)
        || FindOtherAccountsWithDisplayName(account).Any(other => name.Equals(other.display_name, StringComparison.OrdinalIgnoreCase));
}
