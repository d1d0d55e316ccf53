/*
 * Signs the player in, reports the level, fetches the profile and leaderboards, and changes the
 * name. Each method sends its request through Send with the player's KDW header and, except when
 * creating an account, the token; ReadResponse then turns the answer into an object, or null on
 * failure. A name change returns a NameChangeResult instead, so that the reason for a failure can
 * be shown.
 */
using static RibbonRoom.ApiModels;

namespace RibbonRoom;

// The requests for the player's account and the leaderboards.
public sealed partial class MasterApiController
{
    /// <summary>
    /// These are codes of a NameChangeResult, not always HTTP statuses: 0 means a successful
    /// response that couldn't be read, while a response with status 0 is reported as 300.
    /// </summary>
    private const int UnreadableResponseCode = 0,
        NoConnectionCode = 300,
        NameRejectedCode = 406,
        NameTakenCode = 409,
        AccountDeletedCode = 410;

    /// <summary>The result of a name change. The error code tells why it failed.</summary>
    public readonly record struct NameChangeResult(LoginResponse? LoginResponse, bool IsSuccess, int ErrorCode)
    {
        /// <summary>
        /// Evaluated at each access, so it gives 410 instead of 300 once the account has been
        /// deleted.
        /// </summary>
        public static NameChangeResult NoConnection =>
            new(LoginResponse: null, IsSuccess: false, IsAccountDeleted ? AccountDeletedCode : NoConnectionCode);

        /// <summary>
        /// Codes without a text of their own, such as 0, get the default error, and so does 300
        /// when no backend is configured.
        /// </summary>
        public string? ErrorTextKey =>
            IsSuccess ? null
            : ErrorCode == NameTakenCode ? "key_username_already_taken"
            : ErrorCode == AccountDeletedCode ? "key_town_movedout"
            : ErrorCode == NameRejectedCode ? "key_invalid_nickname"
            : ErrorCode == NoConnectionCode && ApiConfig.IsBackendConfigured ? "key_no_internet"
            : "key_default_error";
    }

    /// <summary>Signs the player in. If the backend doesn't know the player, a new account is created.</summary>
    public async Task<LoginResponse?> SendLeaderBoardLoginUserRequest(LeaderboardEntity player, int level, int xp, string kdw)
    {
        var response = await SendSignInRequest(
            ApiConfig.GetLoginEndpoint(),
            player,
            CreateSignInRequest(player, level, xp, kdw),
            player.token
        );
        var answer = ReadResponse<LoginResponse>(ApiConfig.GetLoginEndpoint(), response);
        // Only 401 and 404 lead to a new account, with the same id and password. After another
        // failure, such as 500, the null answer is returned and no account is created.
        return IsAccountUnknown(response) ? await SendLeaderBoardCreateUserRequest(player, level, xp, kdw) : answer;
    }

    // Creates an account. The request contains no token, because an existing token has just been refused.
    public async Task<LoginResponse?> SendLeaderBoardCreateUserRequest(LeaderboardEntity player, int level, int xp, string kdw) =>
        ReadResponse<LoginResponse>(
            ApiConfig.GetCreateUserEndpoint(),
            await SendSignInRequest(ApiConfig.GetCreateUserEndpoint(), player, CreateSignInRequest(player, level, xp, kdw), token: "")
        );

    /// <summary>
    /// A refused token gives null here; unlike the login, this doesn't go on to create an account.
    /// </summary>
    public Task<LoginResponse?> SendLeaderBoardSubmitScoreRequest(LeaderboardEntity player, int level, int xp, string kdw) =>
        SendAndReadResponse<LoginResponse>(ApiConfig.GetSubmitScoreEndpoint(), player, CreateSignInRequest(player, level, xp, kdw));

    public Task<ProfileResponse?> SendLeaderBoardGetProfileRequest(LeaderboardEntity player) =>
        SendAndReadResponse<ProfileResponse>(
            ApiConfig.GetProfileEndpoint(),
            player,
            new ProfileRequest { corvane_id = player.corvane_id, password = player.password }
        );

    /// <summary>
    /// Null means that the request failed, an empty list that there are no rows. The null body
    /// makes Send use GET.
    /// </summary>
    public async Task<List<LeaderboardItem>?> FetchLeaderboard(LeaderboardEntity player) =>
        (await SendAndReadResponse<LeaderboardResponse>(ApiConfig.GetLeaderboardEndpoint(), player, body: null))?.items;

    public async Task<List<LeaderboardItem>?> FetchCountryLeaderboard(LeaderboardEntity player)
    {
        var endpoint = ApiConfig.GetCountryLeaderboardEndpoint(player.country_code);
        var response = await SendAndReadResponse<LeaderboardResponse>(endpoint, player, body: null);
        return response?.items;
    }

    public async Task<NameChangeResult> SendLeaderBoardNameChangeRequest(LeaderboardEntity player, string userName)
    {
        var response = await Send(
            ApiConfig.GetUpdateUserEndpoint(),
            CreateUpdateRequest(player, userName),
            player.GetKdwHeader(),
            player.token
        );
        // Null covers both a failed request and a successful one with an unreadable body;
        // GetNameChangeErrorCode tells them apart.
        var account = ReadResponse<LoginResponse>(ApiConfig.GetUpdateUserEndpoint(), response);
        if (account != null)
            return new(account, IsSuccess: true, ErrorCode: 0);
        return new(LoginResponse: null, IsSuccess: false, GetNameChangeErrorCode(response));
    }

    private static int GetNameChangeErrorCode(HttpResponse response)
    {
        if (response.IsSuccess)
            return UnreadableResponseCode;
        // 409 is kept and 0 becomes 300. Each remaining failure status, for example 500, becomes
        // 406.
        return response.StatusCode switch
        {
            0 => NoConnectionCode,
            NameTakenCode => NameTakenCode,
            _ => NameRejectedCode,
        };
    }

    /// <summary>
    /// Passes no name, so only the credentials and the tester flag have values.
    /// </summary>
    public Task<LoginResponse?> SendLeaderBoardUpdateRequest(LeaderboardEntity player) =>
        SendAndReadResponse<LoginResponse>(ApiConfig.GetUpdateUserEndpoint(), player, CreateUpdateRequest(player, userName: null));

    internal static async Task<T?> SendAndReadResponse<T>(string endpoint, LeaderboardEntity player, object? body)
        where T : class => ReadResponse<T>(endpoint, await Send(endpoint, body, player.GetKdwHeader(), player.token));

    /// <summary>
    /// The key travels only with sign-ins, as a header. Send omits that header if the key is empty,
    /// and likewise the one for an empty token.
    /// </summary>
    private static Task<HttpResponse> SendSignInRequest(string endpoint, LeaderboardEntity player, SigninRequest request, string token) =>
        Send(endpoint, request, player.GetKdwHeader(), token, proof: (AccountKeyHeader, player.key));

    private static UpdateRequest CreateUpdateRequest(LeaderboardEntity player, string? userName) =>
        new()
        {
            corvane_id = player.corvane_id,
            password = player.password,
            is_tester = ConfigClient.IsTester(),
            display_name = userName,
        };

    private static SigninRequest CreateSignInRequest(LeaderboardEntity player, int level, int xp, string kdw) =>
        new()
        {
            corvane_id = player.corvane_id,
            password = player.password,
            level = level,
            is_tester = ConfigClient.IsTester(),
            xp = xp,
            kdw = kdw,
        };
}
