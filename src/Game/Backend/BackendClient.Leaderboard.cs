/*
 * Carries sign-in, level reports, profile and leaderboard queries and name changes to the backend.
 * A public method builds a request body, or passes none, and SendRequest adds the headers;
 * ParseResponse then turns the answer into a model, or into null on failure. Sign-in and account
 * creation go through SendSignInRequest because they also present the player's key, while a name
 * change looks at the raw status to find out what went wrong. Nothing here writes to the player,
 * so the caller has to take over what an answer contains.
 */
using static RibbonRoom.BackendApiModels;

namespace RibbonRoom;

// The requests for the player's account and the leaderboards.
public sealed partial class BackendClient
{
    /// <summary>
    /// 300 and 410 are not copied from a response: the client assigns them itself, 300 when no
    /// answer came and 410 when the account is known to be deleted. 0 stands for a successful
    /// status whose body gave no account.
    /// </summary>
    private const int UnreadableResponseCode = 0,
        NoConnectionCode = 300,
        NameRejectedCode = 406,
        NameTakenCode = 409,
        AccountDeletedCode = 410;

    public readonly record struct NameChangeResult(AccountResponse? AccountResponse, bool IsSuccess, int ErrorCode)
    {
        public static NameChangeResult NoConnection =>
            new(AccountResponse: null, IsSuccess: false, IsAccountDeleted ? AccountDeletedCode : NoConnectionCode);

        /// <summary>
        /// IsSuccess has to be tested first, because a successful result also has the ErrorCode 0.
        /// Without a configured backend, 300 falls through to the default text instead of blaming
        /// the internet connection.
        /// </summary>
        public string? ErrorTextKey =>
            IsSuccess ? null
            : ErrorCode == NameTakenCode ? "key_username_already_taken"
            : ErrorCode == AccountDeletedCode ? "key_town_movedout"
            : ErrorCode == NameRejectedCode ? "key_invalid_nickname"
            : ErrorCode == NoConnectionCode && BackendApiConfig.IsBackendConfigured ? "key_no_internet"
            : "key_default_error";
    }

    /// <summary>Signs the player in. If the backend doesn't know the player, a new account is created.</summary>
    public async Task<AccountResponse?> SignInOrCreateAccount(LeaderboardEntity player, int level, int xp, string levelSignature)
    {
        var response = await SendSignInRequest(
            BackendApiConfig.GetLoginEndpoint(),
            player,
            CreateSignInRequest(player, level, xp, levelSignature),
            player.token
        );
        var answer = ParseResponse<AccountResponse>(BackendApiConfig.GetLoginEndpoint(), response);
        // The status decides (401 or 404), not a null answer: a timeout gives null as well, but
        // must not lead to a new account.
        return IsAccountRejected(response) ? await CreateAccount(player, level, xp, levelSignature) : answer;
    }

    // The request contains no token, because the backend has just refused the existing one.
    public async Task<AccountResponse?> CreateAccount(LeaderboardEntity player, int level, int xp, string levelSignature) =>
        ParseResponse<AccountResponse>(
            BackendApiConfig.GetCreateUserEndpoint(),
            await SendSignInRequest(
                BackendApiConfig.GetCreateUserEndpoint(),
                player,
                CreateSignInRequest(player, level, xp, levelSignature),
                token: ""
            )
        );

    /// <summary>
    /// Sends the same body as a sign-in but no account key, and doesn't sign in again: if the token
    /// is refused, the result is just null.
    /// </summary>
    public Task<AccountResponse?> ReportPlayerLevel(LeaderboardEntity player, int level, int xp, string levelSignature) =>
        SendAndParseResponse<AccountResponse>(
            BackendApiConfig.GetSubmitScoreEndpoint(),
            player,
            CreateSignInRequest(player, level, xp, levelSignature)
        );

    public Task<ProfileResponse?> FetchProfile(LeaderboardEntity player) =>
        SendAndParseResponse<ProfileResponse>(
            BackendApiConfig.GetProfileEndpoint(),
            player,
            new ProfileRequest { corvane_id = player.corvane_id, password = player.password }
        );

    public async Task<List<LeaderboardPlayer>?> FetchWorldLeaderboard(LeaderboardEntity player) =>
        (await SendAndParseResponse<LeaderboardResponse>(BackendApiConfig.GetLeaderboardEndpoint(), player, body: null))?.items;

    public async Task<List<LeaderboardPlayer>?> FetchCountryLeaderboard(LeaderboardEntity player)
    {
        var endpoint = BackendApiConfig.GetCountryLeaderboardEndpoint(player.country_code);
        var response = await SendAndParseResponse<LeaderboardResponse>(endpoint, player, body: null);
        return response?.items;
    }

    public async Task<NameChangeResult> ChangePlayerName(LeaderboardEntity player, string userName)
    {
        var response = await SendRequest(
            BackendApiConfig.GetUpdateUserEndpoint(),
            CreateUpdateRequest(player, userName),
            player.GetPasswordHash(),
            player.token
        );
        var account = ParseResponse<AccountResponse>(BackendApiConfig.GetUpdateUserEndpoint(), response);
        if (account != null)
            return new(account, IsSuccess: true, ErrorCode: 0);
        return new(AccountResponse: null, IsSuccess: false, GetNameChangeErrorCode(response));
    }

    private static int GetNameChangeErrorCode(HttpResponse response)
    {
        if (response.IsSuccess)
            return UnreadableResponseCode;
        // Status 0 becomes 300 and 409 stays as it is. Any other failure, for example 500, becomes
        // 406 and is therefore shown as an invalid nickname.
        return response.StatusCode switch
        {
            0 => NoConnectionCode,
            NameTakenCode => NameTakenCode,
            _ => NameRejectedCode,
        };
    }

    public Task<AccountResponse?> ReportTesterStatus(LeaderboardEntity player) =>
        SendAndParseResponse<AccountResponse>(
            BackendApiConfig.GetUpdateUserEndpoint(),
            player,
            CreateUpdateRequest(player, userName: null)
        );

    /// <summary>
    /// The body also chooses the HTTP method: SendRequest sends GET for null, as for the
    /// leaderboards, and otherwise POST with the body as JSON.
    /// </summary>
    internal static async Task<T?> SendAndParseResponse<T>(string endpoint, LeaderboardEntity player, object? body)
        where T : class => ParseResponse<T>(endpoint, await SendRequest(endpoint, body, player.GetPasswordHash(), player.token));

    private static Task<HttpResponse> SendSignInRequest(string endpoint, LeaderboardEntity player, SigninRequest request, string token) =>
        SendRequest(endpoint, request, player.GetPasswordHash(), token, credentialHeader: (AccountKeyHeader, player.key));

    private static AccountUpdateRequest CreateUpdateRequest(LeaderboardEntity player, string? userName) =>
        new()
        {
            corvane_id = player.corvane_id,
            password = player.password,
            is_tester = ConfigClient.IsTester(),
            display_name = userName,
        };

    /// <summary>
    /// The kdw field holds the level signature, whereas the KDW header set by SendRequest holds the
    /// password hash. The signature must have been made from the same level and xp that are passed
    /// here.
    /// </summary>
    private static SigninRequest CreateSignInRequest(LeaderboardEntity player, int level, int xp, string levelSignature) =>
        new()
        {
            corvane_id = player.corvane_id,
            password = player.password,
            level = level,
            is_tester = ConfigClient.IsTester(),
            xp = xp,
            kdw = levelSignature,
        };
}
