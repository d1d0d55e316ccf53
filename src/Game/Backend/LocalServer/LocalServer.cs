using static RibbonRoom.BackendApiModels;

namespace RibbonRoom;

/// <summary>
/// The files of the local server: one text file for each account and each shared save. A file is always replaced as a whole.
/// </summary>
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

    private static T? ParseRequestBody<T>(HttpRequest request)
        where T : class => MissingValueFiller.FillMissingValues(JsonUtils.Deserialize<T>(request.Body ?? ""));

    private static HttpResponse CreateResponse(object body) => new(200, JsonUtils.SerializeWithRetries(body));

    private static HttpResponse CreateErrorResponse(int statusCode = 401) => new(statusCode, Error: "Refused");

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
}
