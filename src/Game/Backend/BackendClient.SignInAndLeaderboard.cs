/*
 * Talks to the backend about the player's account, level, name and leaderboards. Requests that
 * need nothing but the parsed answer go through SendRequestAndParseResponse, where a failure ends
 * as null. Signing in and changing the name call the sending and parsing steps separately, because
 * they still need the response's status afterwards: the first to decide whether to create an
 * account, the second to choose an error code. The player is only read here, so storing a returned
 * account is up to the caller.
 */
using static RibbonRoom.BackendApiModels;

namespace RibbonRoom;

// The requests for the player's account and the leaderboards.
public sealed partial class BackendClient
{
    private const int UnreadableResponseErrorCode = 0,
        NoConnectionErrorCode = 300,
        NameRejectedErrorCode = 406,
        NameTakenErrorCode = 409,
        AccountDeletedErrorCode = 410;

    public readonly record struct NameChangeResult(AccountResponse? AccountResponse, bool IsSuccess, int ErrorCode)
    {
        /// <summary>
        /// Evaluated anew at each access, so it reflects whether the account is deleted at that
        /// moment. A caller can return it without having sent a request.
        /// </summary>
        public static NameChangeResult NoConnection =>
            new(AccountResponse: null, IsSuccess: false, IsAccountDeleted ? AccountDeletedErrorCode : NoConnectionErrorCode);

        public string? ErrorTextKey =>
            IsSuccess ? null
            : ErrorCode == NameTakenErrorCode ? "key_username_already_taken"
            : ErrorCode == AccountDeletedErrorCode ? "key_town_movedout"
            : ErrorCode == NameRejectedErrorCode ? "key_invalid_nickname"
            : ErrorCode == NoConnectionErrorCode && BackendApiConfig.IsBackendConfigured ? "key_no_internet"
            : "key_default_error";
    }

    /// <summary>Signs the player in. If the backend doesn't know the player, a new account is created.</summary>
    public async Task<AccountResponse?> SignInOrRecreateAccount(LeaderboardEntity player, int level, int xp, string levelSignature)
    {
        var response = await SendSignInRequest(
            BackendApiConfig.GetSignInEndpoint(),
            player,
            CreateSignInRequest(player, level, xp, levelSignature),
            player.token
        );
        // Parsing comes first so that a refused sign-in is logged too. With 401 or 404 the answer
        // is null and the result of CreateAccount takes its place; after other failures, such as
        // status 0, null is returned and no account is created.
        var answer = ParseResponse<AccountResponse>(BackendApiConfig.GetSignInEndpoint(), response);
        return IsAccountRejected(response) ? await CreateAccount(player, level, xp, levelSignature) : answer;
    }

    // The request contains no token, because the backend has just refused the existing one.
    public async Task<AccountResponse?> CreateAccount(LeaderboardEntity player, int level, int xp, string levelSignature) =>
        ParseResponse<AccountResponse>(
            BackendApiConfig.GetAccountCreationEndpoint(),
            await SendSignInRequest(
                BackendApiConfig.GetAccountCreationEndpoint(),
                player,
                CreateSignInRequest(player, level, xp, levelSignature),
                token: ""
            )
        );

    public Task<AccountResponse?> ReportPlayerLevel(LeaderboardEntity player, int level, int xp, string levelSignature) =>
        SendRequestAndParseResponse<AccountResponse>(
            BackendApiConfig.GetLevelReportEndpoint(),
            player,
            CreateSignInRequest(player, level, xp, levelSignature)
        );

    public Task<ProfileResponse?> FetchProfile(LeaderboardEntity player) =>
        SendRequestAndParseResponse<ProfileResponse>(
            BackendApiConfig.GetProfileEndpoint(),
            player,
            new ProfileRequest { corvane_id = player.corvane_id, password = player.password }
        );

    /// <summary>
    /// Null means that the request failed, which lets the caller tell a failure from a leaderboard
    /// without entries and keep the list it has.
    /// </summary>
    public async Task<List<LeaderboardPlayer>?> FetchWorldLeaderboard(LeaderboardEntity player) =>
        (await SendRequestAndParseResponse<LeaderboardResponse>(BackendApiConfig.GetLeaderboardEndpoint(), player, body: null))?.items;

    public async Task<List<LeaderboardPlayer>?> FetchCountryLeaderboard(LeaderboardEntity player)
    {
        var endpoint = BackendApiConfig.GetCountryLeaderboardEndpoint(player.country_code);
        var response = await SendRequestAndParseResponse<LeaderboardResponse>(endpoint, player, body: null);
        return response?.items;
    }

    public async Task<NameChangeResult> ChangePlayerName(LeaderboardEntity player, string playerName)
    {
        var response = await SendRequest(
            BackendApiConfig.GetAccountUpdateEndpoint(),
            CreateAccountUpdateRequest(player, playerName),
            player.GetPasswordHash(),
            player.token
        );
        var account = ParseResponse<AccountResponse>(BackendApiConfig.GetAccountUpdateEndpoint(), response);
        // A successful status isn't enough: the body must also have yielded an account, because
        // callers rely on AccountResponse being set when IsSuccess is true.
        if (account != null)
            return new(account, IsSuccess: true, ErrorCode: 0);
        return new(AccountResponse: null, IsSuccess: false, GetNameChangeErrorCode(response));
    }

    private static int GetNameChangeErrorCode(HttpResponse response)
    {
        // Reached only when no account could be parsed, so a successful status here points to the
        // body. The resulting 0 matches no specific text and ends in key_default_error.
        if (response.IsSuccess)
            return UnreadableResponseErrorCode;
        return response.StatusCode switch
        {
            0 => NoConnectionErrorCode,
            NameTakenErrorCode => NameTakenErrorCode,
            _ => NameRejectedErrorCode,
        };
    }

    /// <summary>
    /// Uses the same endpoint as a name change but leaves display_name null, which is why
    /// CreateAccountUpdateRequest accepts a null name.
    /// </summary>
    public Task<AccountResponse?> ReportTesterStatus(LeaderboardEntity player) =>
        SendRequestAndParseResponse<AccountResponse>(
            BackendApiConfig.GetAccountUpdateEndpoint(),
            player,
            CreateAccountUpdateRequest(player, playerName: null)
        );

    internal static async Task<T?> SendRequestAndParseResponse<T>(string endpoint, LeaderboardEntity player, object? body)
        where T : class => ParseResponse<T>(endpoint, await SendRequest(endpoint, body, player.GetPasswordHash(), player.token));

    /// <summary>
    /// The key travels as a header besides the password hash, and SendRequest leaves it out if it
    /// is empty. The same goes for the token: with "", as in CreateAccount, there is no
    /// Authorization header.
    /// </summary>
    private static Task<HttpResponse> SendSignInRequest(string endpoint, LeaderboardEntity player, SigninRequest request, string token) =>
        SendRequest(endpoint, request, player.GetPasswordHash(), token, credentialHeader: (AccountKeyHeader, player.key));

    /// <summary>
    /// The tester status is read when the request is built, so a name change reports the current
    /// one as well.
    /// </summary>
    private static AccountUpdateRequest CreateAccountUpdateRequest(LeaderboardEntity player, string? playerName) =>
        new()
        {
            corvane_id = player.corvane_id,
            password = player.password,
            is_tester = Installation.IsTester(),
            display_name = playerName,
        };

    /// <summary>
    /// Shared by sign-in, account creation and level reports, so a change to these fields affects
    /// all three requests. levelSignature has to belong to exactly this level and xp.
    /// </summary>
    private static SigninRequest CreateSignInRequest(LeaderboardEntity player, int level, int xp, string levelSignature) =>
        new()
        {
            corvane_id = player.corvane_id,
            password = player.password,
            level = level,
            is_tester = Installation.IsTester(),
            xp = xp,
            kdw = levelSignature,
        };
}
