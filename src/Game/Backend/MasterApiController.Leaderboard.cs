using static RibbonRoom.ApiModels;

namespace RibbonRoom;

// The player's place among the others.
public sealed partial class MasterApiController
{
    private const int Unreachable = 300,
        Rejected = 406,
        Taken = 409,
        Gone = 410;

    /// <summary>The outcome of a name change; the code says why it failed.</summary>
    public readonly record struct Result(LoginResponse? LoginResponse, bool IsSuccess, int ErrorCode)
    {
        public static Result NoConnection => new(LoginResponse: null, IsSuccess: false, IsForgotten ? Gone : Unreachable);

        public string? FaultKey =>
            IsSuccess ? null
            : ErrorCode == Taken ? "key_username_already_taken"
            : ErrorCode == Gone ? "key_town_movedout"
            : ErrorCode == Rejected ? "key_invalid_nickname"
            : ErrorCode == Unreachable && ApiConfig.HasServer ? "key_no_internet"
            : "key_default_error";
    }

    /// <summary>Whom the backend no longer knows signs up anew.</summary>
    public async Task<LoginResponse?> SendLeaderBoardLoginUserRequest(LeaderboardEntity player, int level, int xp, string kdw)
    {
        var response = await PostSignIn(ApiConfig.LoginEndpoint(), player, SignIn(player, level, xp, kdw), player.token);
        var answer = Read<LoginResponse>(ApiConfig.LoginEndpoint(), response);
        return IsStranger(response) ? await SendLeaderBoardCreateUserRequest(player, level, xp, kdw) : answer;
    }

    // If there is a token, it has just been refused.
    public async Task<LoginResponse?> SendLeaderBoardCreateUserRequest(LeaderboardEntity player, int level, int xp, string kdw) =>
        Read<LoginResponse>(
            ApiConfig.CreateEndpoint(),
            await PostSignIn(ApiConfig.CreateEndpoint(), player, SignIn(player, level, xp, kdw), token: "")
        );

    public Task<LoginResponse?> SendLeaderBoardSubmitScoreRequest(LeaderboardEntity player, int level, int xp, string kdw) =>
        Ask<LoginResponse>(ApiConfig.ScoreEndpoint(), player, SignIn(player, level, xp, kdw));

    public Task<ProfileResponse?> SendLeaderBoardGetProfileRequest(LeaderboardEntity player) =>
        Ask<ProfileResponse>(
            ApiConfig.ProfileEndpoint(),
            player,
            new ProfileRequest { corvane_id = player.corvane_id, password = player.password }
        );

    public async Task<List<LeaderboardItem>?> GetLeaderBoardRequest(LeaderboardEntity player) =>
        (await Ask<LeaderboardResponse>(ApiConfig.LeaderboardEndpoint(), player, body: null))?.items;

    public async Task<List<LeaderboardItem>?> GetCountryLeaderBoardRequest(LeaderboardEntity player) =>
        (await Ask<LeaderboardResponse>(ApiConfig.LeaderboardCountryEndpoint(player.country_code), player, body: null))?.items;

    public async Task<Result> SendLeaderBoardNameChangeRequest(LeaderboardEntity player, string userName)
    {
        var response = await Send(ApiConfig.UpdateEndpoint(), Update(player, userName), player.GetX(), player.token);
        return Read<LoginResponse>(ApiConfig.UpdateEndpoint(), response) is { } answer ? new(answer, IsSuccess: true, 0)
            : response.IsSuccess ? new(LoginResponse: null, IsSuccess: false, 0)
            : new(
                LoginResponse: null,
                IsSuccess: false,
                response.Status == 0 ? Unreachable
                    : response.Status == Taken ? Taken
                    : Rejected
            );
    }

    public Task<LoginResponse?> SendLeaderBoardUpdateRequest(LeaderboardEntity player) =>
        Ask<LoginResponse>(ApiConfig.UpdateEndpoint(), player, Update(player, userName: null));

    internal static async Task<T?> Ask<T>(string endpoint, LeaderboardEntity player, object? body)
        where T : class => Read<T>(endpoint, await Send(endpoint, body, player.GetX(), player.token));

    private static Task<HttpResponse> PostSignIn(string endpoint, LeaderboardEntity player, SigninRequest request, string token) =>
        Send(endpoint, request, player.GetX(), token, proof: (KeyHeader, player.key));

    private static UpdateRequest Update(LeaderboardEntity player, string? userName) =>
        new()
        {
            corvane_id = player.corvane_id,
            password = player.password,
            is_tester = ConfigClient.IsTester(),
            display_name = userName,
        };

    private static SigninRequest SignIn(LeaderboardEntity player, int level, int xp, string kdw) =>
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
