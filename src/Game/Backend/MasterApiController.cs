using static RibbonRoom.ApiModels;

namespace RibbonRoom;

/// <summary>The backend's client. Every failure is answered with nothing.</summary>
public sealed partial class MasterApiController
{
    /// <summary>In seconds.</summary>
    public const int ApiTimeout = 7;

    /// <summary>In a sign-in, <see cref="LeaderboardEntity.key"/>.</summary>
    public const string KeyHeader = "Account-Key";

    /// <summary>What a platform's login has given her to show, when an account is linked.</summary>
    public const string PlatformTokenHeader = "Platform-Token";

    private static LocalBackend? _local;

    /// <summary>After a deletion nothing is sent until the game is opened anew, or the next save would bring the account back.</summary>
    public static bool IsForgotten { get; private set; }

    /// <summary>Found anew for each request: the settings may change in between.</summary>
    public static IBackend Backend => ApiConfig.HasServer ? new RemoteBackend(ApiConfig.GetBaseUrl()) : _local ??= new();

    /// <summary>Whether requests are answered now.</summary>
    public static bool IsConnected => !IsForgotten && Backend.IsConnected;

    /// <summary>The game is opened anew, after hours or by hand.</summary>
    public static void Forget() => (_local, IsForgotten) = (null, false);

    public async Task<DataSaveResponse?> SendDataSaveRequest(DataSaveRequest request, CancellationToken life) =>
        Read<DataSaveResponse>(ApiConfig.SaveEndpoint(), await PostSave(ApiConfig.SaveEndpoint(), request, life));

    public Task<DataSaveResponse?> SendSocialStatusChangeRequest(DataSaveRequest request, bool isLogout, CancellationToken life) =>
        PostSignedIn<DataSaveResponse>(isLogout ? ApiConfig.SocialLogoutEndpoint() : ApiConfig.SocialLoginEndpoint(), request, life);

    public async Task<bool> ClearDataSaveRequest(DataSaveRequest request, CancellationToken life)
    {
        var isCleared = await PostSignedIn<ClearSaveResponse>(ApiConfig.ClearEndpoint(), request, life) is { is_success: true };
        LogManager.LogDebug($"ClearDataSaveRequest success {isCleared}");
        IsForgotten |= isCleared;
        return isCleared;
    }

    private static Task<HttpResponse> PostSave(string endpoint, DataSaveRequest request, CancellationToken life)
    {
        var master = MasterController.Instance;
        (string, string)? proof =
            endpoint == ApiConfig.SocialLoginEndpoint() ? (PlatformTokenHeader, master.AccountController.PlatformToken) : null;
        return Send(endpoint, request, request.GetX(), master.LeaderboardController.Token, life, proof);
    }

    /// <summary>What she asks for herself doesn't fail because the backend has forgotten her token: she signs in anew, and it goes out again.</summary>
    private static async Task<T?> PostSignedIn<T>(string endpoint, DataSaveRequest request, CancellationToken life)
        where T : class
    {
        var response = await PostSave(endpoint, request, life);
        if (IsStranger(response) && await MasterController.Instance.LeaderboardController.SignInAnew())
            response = await PostSave(endpoint, request, life);
        return Read<T>(endpoint, response);
    }

    /// <summary>Whether the backend has answered that it doesn't know the player, or not by her token.</summary>
    private static bool IsStranger(HttpResponse response) => response.Status is 401 or 404;

    private static async Task<HttpResponse> Send(
        string endpoint,
        object? body,
        string kdw,
        string token = "",
        CancellationToken life = default,
        (string Header, string Value)? proof = null
    )
    {
        if (IsForgotten)
            return new(0, Error: "The account was deleted");
        var message = new HttpRequest(endpoint, body == null ? "GET" : "POST", body == null ? null : JsonUtils.ForceSerializeToJson(body))
        {
            Headers = ApiConfig.GetBaseRequestHeaders(),
            TimeoutSeconds = ApiTimeout,
        };
        message.Headers["KDW"] = kdw;
        if (token != "")
            message.Headers["Authorization"] = token;
        if (proof is (var header, not "") shown)
            message.Headers[header] = shown.Value;
        return await Backend.Send(message, life);
    }

    // Answers carry the player's token and queries her id, so neither is logged.
    private static T? Read<T>(string endpoint, HttpResponse response)
        where T : class
    {
        if (response.IsSuccess)
        {
            LogManager.LogDebug($"Backend request success: {endpoint.Split('?')[0]}");
            return MissingValueFiller.Of(JsonUtils.Deserialize<T>(response.Text));
        }
        LogManager.LogWarning($"Backend request failed: {endpoint.Split('?')[0]} {response.Status} {response.Error}");
        return null;
    }
}
