using static RibbonRoom.ApiModels;

namespace RibbonRoom;

/// <summary>The backend's client. Every failure is answered with nothing.</summary>
public sealed partial class MasterApiController
{
    /// <summary>In seconds.</summary>
    public const int TimeoutSeconds = 7;

    /// <summary>In a sign-in, <see cref="LeaderboardEntity.key"/>.</summary>
    public const string AccountKeyHeader = "Account-Key";

    /// <summary>What a platform's login has given her to show, when an account is linked.</summary>
    public const string PlatformTokenHeader = "Platform-Token";

    private static LocalBackend? _localBackend;

    /// <summary>After a deletion nothing is sent until the game is opened anew, or the next save would bring the account back.</summary>
    public static bool IsAccountDeleted { get; private set; }

    /// <summary>Found anew for each request: the settings may change in between.</summary>
    public static IBackend Backend
    {
        get
        {
            if (ApiConfig.HasServer)
                return new RemoteBackend(ApiConfig.GetBaseUrl());
            _localBackend ??= new();
            return _localBackend;
        }
    }

    /// <summary>Whether requests are answered now.</summary>
    public static bool IsConnected => !IsAccountDeleted && Backend.IsConnected;

    /// <summary>The game is opened anew, after hours or by hand.</summary>
    public static void ResetBackend() => (_localBackend, IsAccountDeleted) = (null, false);

    public async Task<DataSaveResponse?> SendDataSaveRequest(DataSaveRequest request, CancellationToken cancellationToken) =>
        ReadResponse<DataSaveResponse>(
            ApiConfig.GetSaveEndpoint(),
            await SendSaveRequest(ApiConfig.GetSaveEndpoint(), request, cancellationToken)
        );

    public Task<DataSaveResponse?> SendAccountLinkRequest(DataSaveRequest request, bool isUnlinking, CancellationToken cancellationToken) =>
        SendAndSignInIfNeeded<DataSaveResponse>(
            isUnlinking ? ApiConfig.GetSocialLogoutEndpoint() : ApiConfig.GetSocialLoginEndpoint(),
            request,
            cancellationToken
        );

    public async Task<bool> SendClearDataRequest(DataSaveRequest request, CancellationToken cancellationToken)
    {
        var response = await SendAndSignInIfNeeded<ClearSaveResponse>(ApiConfig.GetClearEndpoint(), request, cancellationToken);
        var isCleared = response is { is_success: true };
        LogManager.LogDebug($"ClearDataSaveRequest success {isCleared}");
        IsAccountDeleted |= isCleared;
        return isCleared;
    }

    private static Task<HttpResponse> SendSaveRequest(string endpoint, DataSaveRequest request, CancellationToken cancellationToken)
    {
        var master = MasterController.Instance;
        (string, string)? proof =
            endpoint == ApiConfig.GetSocialLoginEndpoint() ? (PlatformTokenHeader, master.AccountController.PlatformToken) : null;
        return Send(endpoint, request, request.GetKdwHeader(), master.LeaderboardController.Token, cancellationToken, proof);
    }

    /// <summary>What she asks for herself doesn't fail because the backend has forgotten her token: she signs in anew, and it goes out again.</summary>
    private static async Task<T?> SendAndSignInIfNeeded<T>(string endpoint, DataSaveRequest request, CancellationToken cancellationToken)
        where T : class
    {
        var response = await SendSaveRequest(endpoint, request, cancellationToken);
        if (IsAccountUnknown(response))
        {
            var isSignedIn = await MasterController.Instance.LeaderboardController.SignInAgain();
            if (isSignedIn)
                response = await SendSaveRequest(endpoint, request, cancellationToken);
        }
        return ReadResponse<T>(endpoint, response);
    }

    /// <summary>Whether the backend has answered that it doesn't know the player, or not by her token.</summary>
    private static bool IsAccountUnknown(HttpResponse response) => response.Status is 401 or 404;

    private static async Task<HttpResponse> Send(
        string endpoint,
        object? body,
        string kdw,
        string token = "",
        CancellationToken cancellationToken = default,
        (string Header, string Value)? proof = null
    )
    {
        if (IsAccountDeleted)
            return new(0, Error: "The account was deleted");
        var method = body == null ? "GET" : "POST";
        var json = body == null ? null : JsonUtils.SerializeWithRetries(body);
        var request = new HttpRequest(endpoint, method, json)
        {
            Headers = ApiConfig.GetBaseRequestHeaders(),
            TimeoutSeconds = TimeoutSeconds,
        };
        request.Headers["KDW"] = kdw;
        if (token != "")
            request.Headers["Authorization"] = token;
        if (proof is (var header, var value) && value != "")
            request.Headers[header] = value;
        return await Backend.Send(request, cancellationToken);
    }

    // Answers carry the player's token and queries her id, so neither is logged.
    private static T? ReadResponse<T>(string endpoint, HttpResponse response)
        where T : class
    {
        if (response.IsSuccess)
        {
            LogManager.LogDebug($"Backend request success: {endpoint.Split('?')[0]}");
            return MissingValueFiller.FillMissingValues(JsonUtils.Deserialize<T>(response.Text));
        }
        LogManager.LogWarning($"Backend request failed: {endpoint.Split('?')[0]} {response.Status} {response.Error}");
        return null;
    }
}
