using Newtonsoft.Json.Linq;
using static RibbonRoom.ApiModels;

namespace Tests.LeaderboardTests;

/// <summary>The leaderboard server answers requests without a game.</summary>
public sealed class LocalServerTests : IDisposable
{
    private const int UnauthorizedStatus = 401,
        ForbiddenStatus = 403,
        NotFoundStatus = 404,
        NotAcceptableStatus = 406,
        ConflictStatus = 409;

    private const string TakenName = "mei_saturn";

    /// <summary>The number of rows on the leaderboard besides those of players.</summary>
    private const int BotCount = 199;
    private const string SigningKey = "a secret",
        RosiesPlayerId = "a/b?c&d";

    private static readonly DateTime StartTime = new(2026, 5, 1, 12, 0, 0, DateTimeKind.Utc);

    private readonly HeadlessEngine _bench = new();
    private readonly InMemoryServerFiles _files = new();
    private LocalServer _server;
    private DateTime _now = StartTime;
    private readonly Dictionary<string, string> _tokens = [];

    public LocalServerTests() => _server = new(_files, LeaderboardBots.Load(), SigningKey, () => _now, () => "DE", key => key);

    public void Dispose() => _bench.Dispose();

    [Theory]
    [InlineData(1, 0, 200)]
    [InlineData(2, 0, 174)]
    [InlineData(16, 0, 100)]
    [InlineData(61, 0, 1)]
    [InlineData(1, 400, 200)]
    public void ThePlayerIsRankedByLevelBehindBotsOfTheSameLevel(int level, int days, int rank)
    {
        SignIn(RosiesPlayerId, 1);
        _now = StartTime.AddDays(days);
        var response = SignIn(RosiesPlayerId, level)!;
        Assert.Equal(rank, response.rank);
        Assert.InRange(response.rank_country, rank / 3, rank / 3 + 2);
    }

    [Fact]
    public void AWeekWithoutPlayingCostsAFewRanksButAWrongClockCostsNonePermanently()
    {
        var before = SignIn(RosiesPlayerId, 16)!.rank;
        _now = StartTime.AddDays(7);
        Assert.InRange(SignIn(RosiesPlayerId, 16)!.rank, before, before + 3);
        const int LastPlace = BotCount + 1;
        _now = StartTime.AddYears(9);
        Assert.Equal(LastPlace, SignIn(RosiesPlayerId, 16)!.rank);
        _now = StartTime;
        Assert.Equal(before, SignIn(RosiesPlayerId, 16)!.rank);
    }

    [Fact]
    public void EachLeaderboardListsThePlayerAtHerRankWithoutTheIdOfHerDevice()
    {
        SignIn(RosiesPlayerId, 20);
        var response = SignIn(RosiesPlayerId, 20)!;
        foreach (
            var (url, rank) in new[]
            {
                ("/leaderboard/limit/100", response.rank),
                ("/leaderboard/country/DE/limit/100", response.rank_country),
            }
        )
        {
            var rows = ReadResponse<LeaderboardResponse>(SendRequest(url, body: null))!.items!;
            Assert.Equal(GetPublicId(RosiesPlayerId), rows[rank - 1].id);
            Assert.True(rows.Zip(rows.Skip(1)).All(pair => pair.First.level >= pair.Second.level));
            Assert.DoesNotContain(rows, row => row.id == RosiesPlayerId);
        }
    }

    [Theory]
    [InlineData(TakenName, ConflictStatus)]
    [InlineData("<b>", NotAcceptableStatus)]
    [InlineData("Rosie", 200)]
    public void ATakenOrInvalidNameIsRefusedAndAFreeOneIsKept(string name, int status)
    {
        SignIn(RosiesPlayerId, 1);
        Assert.Equal(status, ChangeName(name).StatusCode);
        Assert.Equal(status == 200 ? name : "", SignIn(RosiesPlayerId, 1)!.display_name);
    }

    /// <summary>The id is shown on the splash screen, and the password can be derived from it. So neither may be enough.</summary>
    [Theory]
    [InlineData("/user/save", UnauthorizedStatus)]
    [InlineData("/user/social/login", UnauthorizedStatus)]
    [InlineData("/user/social/logout", UnauthorizedStatus)]
    [InlineData("/user/clear", UnauthorizedStatus)]
    [InlineData("/user/profile", UnauthorizedStatus)]
    [InlineData("/user/update", UnauthorizedStatus)]
    [InlineData("/user/score/submit", UnauthorizedStatus)]
    [InlineData("/user/login", UnauthorizedStatus)]
    [InlineData("/user/create", UnauthorizedStatus)]
    [InlineData("/user/login", NotFoundStatus, "unknown")]
    [InlineData("/user/score/submit", UnauthorizedStatus, "unknown")]
    public void AnIdWithoutItsTokenOrKeyGivesNoAccessToAnAccount(string path, int status, string id = RosiesPlayerId)
    {
        SignIn(RosiesPlayerId, 1);
        var before = _files.TextsByFileName.ToList();
        foreach (var (token, key) in new[] { ("", ""), ("guessed", "guessed"), (SignIn("Mae", 1)!.token!, "Mae's key") })
        {
            var request = SendRequest(path, CreateRequestWithAllFields(id), token: token, key: key);
            Assert.Equal(status, request.StatusCode);
        }
        Assert.All(before, file => Assert.Equal(file.Value, _files.TextsByFileName[file.Key]));
        Assert.True(SendRequest(path, CreateRequestWithAllFields(RosiesPlayerId), token: _tokens[RosiesPlayerId]).IsSuccess);
    }

    [Fact]
    public void TheKeyRestoresALostTokenAndTheTokenReplacesTheKey()
    {
        var token = SignIn(RosiesPlayerId, 1)!.token!;
        foreach (var path in new[] { "/user/create", "/user/login" })
            Assert.Equal(
                token,
                ReadResponse<LoginResponse>(SendRequest(path, CreateSignInRequest(RosiesPlayerId, 1), token: "dead", key: "key"))!.token
            );
        Assert.Equal(
            token,
            ReadResponse<LoginResponse>(SendRequest("/user/login", CreateSignInRequest(RosiesPlayerId, 1), token: token, key: "new"))!.token
        );
        Assert.Null(SignIn(RosiesPlayerId, 1));
        Assert.Equal(token, SignIn(RosiesPlayerId, 1, "new")!.token);
    }

    [Fact]
    public void TheFileOfAnAccountContainsNoSecretsAndIsDeletedWithTheAccount()
    {
        var token = SignIn(RosiesPlayerId, 1, "new")!.token!;
        var (name, text) = Assert.Single(_files.TextsByFileName);
        Assert.Matches("^[0-9A-F]{64}[.]json$", name);
        foreach (var secret in new[] { token, "\"new\"", "\"password\"" })
            Assert.DoesNotContain(secret, text);
        Assert.True(SendRequest("/user/clear", CreateRequestWithAllFields(RosiesPlayerId)).IsSuccess);
        Assert.Empty(_files.TextsByFileName);
    }

    [Fact]
    public void PlayersOfAServerSeeEachOtherAndEachNameIsGivenOnce()
    {
        SignIn(RosiesPlayerId, 5);
        ChangeName("Rosie");
        SignIn("player without a name", 9);
        SignIn("Mae", 1);
        Assert.Equal(ConflictStatus, ChangeName("rosie", "Mae").StatusCode);
        Assert.Equal(200, ChangeName("Maisie", "Mae").StatusCode);
        // A player may change the case of her own name.
        Assert.Equal(200, ChangeName("ROSIE").StatusCode);
        Assert.Equal(200, ChangeName("Rosie").StatusCode);

        var rows = ReadResponse<LeaderboardResponse>(SendRequest("/leaderboard/limit/300", body: null, "Mae"))!.items!;
        Assert.Equal(BotCount + 2, rows.Count);
        Assert.Equal(5, Assert.Single(rows, row => row.display_name == "Rosie").level);
        Assert.Equal("Maisie", rows[^1].display_name);
        Assert.Equal(BotCount + 2, SignIn("Mae", 1)!.rank);
    }

    /// <summary>The player gets a new account. The damaged file is kept as a backup.</summary>
    [Fact]
    public void ADamagedAccountFileDoesNotLockThePlayerOut()
    {
        _server = new(new ServerFilesOnDisk(), LeaderboardBots.Load(), SigningKey, () => _now, () => "DE", key => key);
        SignIn(RosiesPlayerId, 5);
        DataFiles.WriteText("town/" + DataFiles.ListFileNames("town/").Single(), "spoilt");
        Assert.Equal(5, SignIn(RosiesPlayerId, 5)!.level);
        Assert.Contains(
            "spoilt",
            Directory
                .EnumerateFiles(Path.GetDirectoryName(DataFiles.GetPath("town"))!, "*", SearchOption.AllDirectories)
                .Select(file => File.ReadAllText(file))
        );
    }

    [Fact]
    public void TheWelcomeMailArrivesOnceAtLevelThree()
    {
        SignIn(RosiesPlayerId, 2);
        Assert.Empty(GetMails(RosiesPlayerId, SignIn(RosiesPlayerId, 2)!.token!)!);
        var token = SignIn(RosiesPlayerId, 3)!.token!;
        SignIn(RosiesPlayerId, 4);
        var mail = Assert.Single(GetMails(RosiesPlayerId, token)!);
        Assert.Equal([30, 5], mail.currencies!.Select(currency => currency.quantity));

        // A player who deletes her account and signs in again at a higher level does not get the mail twice.
        SendRequest("/user/clear", CreateRequestWithAllFields(RosiesPlayerId));
        Assert.Empty(GetMails(RosiesPlayerId, SignIn(RosiesPlayerId, 4)!.token!)!);
    }

    [Fact]
    public void OnlyThePlayersTokenOpensHerMailAndAUsedMailStaysUsed()
    {
        SignIn(RosiesPlayerId, 2);
        var token = SignIn(RosiesPlayerId, 3)!.token!;
        var mail = Assert.Single(GetMails(RosiesPlayerId, token)!);
        var otherToken = SignIn("Mae", 1)!.token!;
        Assert.Null(GetMails(RosiesPlayerId, otherToken));
        Assert.Null(GetMails(RosiesPlayerId, ""));
        Assert.True(HasUnusedMail());
        for (var report = 0; report < 2; report++)
            Assert.Equal([mail.coupon_id], MarkMailAsUsed(mail.coupon_id, token)!);
        Assert.False(HasUnusedMail());
        Assert.Equal([], MarkMailAsUsed("unknown", token)!);
        Assert.Null(MarkMailAsUsed(mail.coupon_id, token, accountId: "Mae"));
        Assert.False(Assert.Single(GetMails(RosiesPlayerId, token)!).is_active);
    }

    [Fact]
    public void TwoDevicesWithOneLinkedAccountGetTheSaveWithMoreProgress()
    {
        SignIn(RosiesPlayerId, 9);
        SignIn("Mae", 2);
        Assert.Null(SendSave("/user/social/login", RosiesPlayerId, 9, "first").new_board_data);
        Assert.Equal("first", SendSave("/user/social/login", "Mae", 2, "second").new_board_data);
        Assert.True(SendSave("/user/save", "Mae", 10, "third").is_updated);
        Assert.Equal("third", SendSave("/user/save", RosiesPlayerId, 9, "first").new_board_data);
    }

    /// <summary>The response to a login or logout may have been lost, so the server also says with each save whether the game is linked.</summary>
    /// <param name="hasLeft">True if the player has logged out.</param>
    /// <param name="account">The linked account that the game names with its save.</param>
    [Theory]
    [InlineData(false, "friend", true, false)]
    [InlineData(true, "friend", true, false)]
    [InlineData(false, "", false, false)]
    [InlineData(false, "another", false, true)]
    public void EachResponseToASaveSaysWhetherTheGameIsLinkedToItsAccount(bool hasLeft, string account, bool isShared, bool isLost)
    {
        SignIn(RosiesPlayerId, 9);
        SendSave("/user/social/login", RosiesPlayerId, 9, "first");
        if (hasLeft)
            SendSave("/user/social/logout", RosiesPlayerId, 9, "first");
        var files = _files.TextsByFileName.Count;
        var (before, after) = (
            SendSave("/user/save", RosiesPlayerId, 1, "old", accountId: account),
            SendSave("/user/save", RosiesPlayerId, 10, "new", accountId: account)
        );
        Assert.Equal(isShared ? "first" : null, before.new_board_data);
        Assert.Equal((isShared, isLost), (after.is_updated, after.is_link_lost));
        Assert.Equal(files, _files.TextsByFileName.Count);
    }

    [Theory]
    [InlineData("friend", false)]
    [InlineData("another", true)]
    public void DeletingAnAccountDeletesOnlyTheSaveOfTheLinkedAccountInTheRequest(string account, bool isKept)
    {
        SignIn(RosiesPlayerId, 9);
        SendSave("/user/social/login", RosiesPlayerId, 9, "first");
        SendSave("/user/clear", RosiesPlayerId, 9, "", accountId: account);
        Assert.Equal(isKept, _files.TextsByFileName.Count == 1);
    }

    /// <summary>The game may not have received the response to its login. Until it names the account again, the save may belong to somebody else.</summary>
    /// <param name="next">The next request of Rosie's game after her login.</param>
    [Theory]
    [InlineData(null, true)]
    [InlineData("/user/save", false)]
    [InlineData("/user/social/logout", false)]
    public void TheLinkedSaveIsDeletedWithTheAccountOnlyIfAnotherRequestFollowedTheLogin(string? next, bool isKept)
    {
        SignIn("Mae", 9);
        SendSave("/user/social/login", "Mae", 9, "first");
        SignIn(RosiesPlayerId, 2);
        SendSave("/user/social/login", RosiesPlayerId, 2, "second");
        if (next != null)
            SendSave(next, RosiesPlayerId, 2, "second");
        SendSave("/user/clear", RosiesPlayerId, 2, "");
        Assert.Equal(isKept ? 2 : 1, _files.TextsByFileName.Count);
    }

    /// <summary>Accounts of older versions do not list the saves that belong to them.</summary>
    [Fact]
    public void DeletingAnAccountOfAnOlderVersionStillDeletesItsLinkedSave()
    {
        SignIn(RosiesPlayerId, 9);
        SendSave("/user/social/login", RosiesPlayerId, 9, "first");
        SendSave("/user/social/logout", RosiesPlayerId, 9, "first");
        foreach (var (name, text) in _files.TextsByFileName.ToList())
        {
            var kept = JObject.Parse(text);
            kept.Remove(nameof(LocalServerAccount.own_saves));
            _files.Write(name, $"{kept}");
        }
        SendSave("/user/clear", RosiesPlayerId, 9, "");
        Assert.Empty(_files.TextsByFileName);
    }

    /// <summary>
    /// The later save wins, as a player may have fewer items after spending and selling. The later save loses only if its makeover is
    /// behind, and nothing else is.
    /// </summary>
    [Theory]
    [InlineData(9, 100, 3, 2, true)]
    [InlineData(9, 99, 1, 1, true)]
    [InlineData(9, 101, 1, 1, true)]
    [InlineData(9, 100, 3, 1, false)]
    [InlineData(9, 100, 4, 1, true)]
    public void TheLaterOfTwoSavesWithTheSameLevelWinsUnlessOnlyItsMakeoverIsBehind(int level, int xp, int friend, int step, bool isKept)
    {
        SignIn(RosiesPlayerId, 9);
        SendSave("/user/social/login", RosiesPlayerId, 9, "first", 100, 3, 2);
        var response = SendSave("/user/save", RosiesPlayerId, level, "second", xp, friend, step);
        Assert.Equal((isKept, isKept ? null : "first"), (response.is_updated, response.new_board_data));
    }

    [Fact]
    public void ALevelIsAcceptedOnlyWithAValidSignature()
    {
        var signature = LevelSignature.Create(5, 110, [100, 200], SigningKey);
        Assert.True(LevelSignature.IsValid(signature, 5, 110, SigningKey));
        Assert.False(LevelSignature.IsValid(signature, 50, 110, SigningKey));
        Assert.False(LevelSignature.IsValid(signature, 5, 110, "guessed"));
        Assert.False(LevelSignature.IsValid("no signature", 5, 110, SigningKey));
        Assert.False(LevelSignature.IsValid("", 5, 110, SigningKey));
    }

    [Theory]
    [InlineData(99, false)]
    [InlineData(100, true)]
    [InlineData(200, true)]
    [InlineData(201, false)]
    public void ASignatureIsValidOnlyForExperienceThatItsLevelCanHave(int xp, bool isValid) =>
        Assert.Equal(isValid, LevelSignature.IsValid(LevelSignature.Create(5, xp, [100, 200], SigningKey), 5, xp, SigningKey));

    [Fact]
    public void AnAccountNeedsAnIdAndALevelWithAValidSignature()
    {
        Assert.Equal(ForbiddenStatus, SendRequest("/user/create", CreateSignInRequest("", 2)).StatusCode);
        var guessed = CreateSignInRequest(RosiesPlayerId, 2);
        guessed.level = 60;
        Assert.Equal(ForbiddenStatus, SendRequest("/user/create", guessed).StatusCode);
        Assert.Empty(_files.TextsByFileName);
    }

    [Fact]
    public void APlayerWhoBecomesATesterKeepsHerNameAndLevel()
    {
        SignIn(RosiesPlayerId, 2);
        ChangeName("Rosie");
        var update = new UpdateRequest
        {
            corvane_id = RosiesPlayerId,
            password = "password",
            is_tester = true,
        };
        var response = ReadResponse<LoginResponse>(SendRequest("/user/update", update))!;
        Assert.Equal((true, "Rosie"), (response.is_tester, response.display_name));
        Assert.Equal(2, ReadResponse<LoginResponse>(SendRequest("/user/score/submit", CreateSignInRequest(RosiesPlayerId, 2)))!.level);
    }

    private LoginResponse? SignIn(string id, int level, string key = "key")
    {
        var response = ReadResponse<LoginResponse>(SendRequest("/user/create", CreateSignInRequest(id, level), token: "", key: key));
        if (response != null)
            _tokens[id] = response.token!;
        return response;
    }

    /// <summary>Creates a request with the fields of every URL, so that only missing rights can make it fail.</summary>
    private static Dictionary<string, object> CreateRequestWithAllFields(string id) =>
        new()
        {
            ["corvane_id"] = id,
            ["password"] = "password",
            ["level"] = 1,
            ["xp"] = 10,
            ["kdw"] = LevelSignature.Create(1, 10, [0, 100], SigningKey),
            ["auth_type"] = 3,
            ["platform_uid"] = "friend",
            ["board"] = "board",
        };

    private static SigninRequest CreateSignInRequest(string id, int level) =>
        new()
        {
            corvane_id = id,
            password = "password",
            level = level,
            xp = 10,
            kdw = LevelSignature.Create(level, 10, [0, 100], SigningKey),
        };

    private DataSaveResponse SendSave(
        string url,
        string id,
        int level,
        string board,
        int xp = 0,
        int friend = 0,
        int step = 0,
        string accountId = "friend"
    ) =>
        ReadResponse<DataSaveResponse>(
            SendRequest(
                url,
                new DataSaveRequest
                {
                    corvane_id = id,
                    password = "password",
                    level = level,
                    xp = xp,
                    meta_level = friend,
                    meta_task_max = step,
                    auth_type = accountId == "" ? AuthType.PASSWORD : AuthType.FACEBOOK,
                    platform_uid = accountId,
                    board = board,
                },
                id
            )
        )!;

    private bool HasUnusedMail() =>
        ReadResponse<ProfileResponse>(
            SendRequest(ApiConfig.GetProfileEndpoint(), new ProfileRequest { corvane_id = RosiesPlayerId, password = "password" })
        )!.has_coupons;

    private List<CouponDTO>? GetMails(string id, string token) =>
        ReadResponse<CouponGetResponseDTO>(SendRequest(ApiConfig.GetCouponEndpoint(id), body: null, token: token))?.coupons;

    private List<string>? MarkMailAsUsed(string coupon, string token, string accountId = RosiesPlayerId) =>
        ReadResponse<CouponUsedPostResponseDTO>(
            SendRequest(
                ApiConfig.GetUsedCouponEndpoint(RosiesPlayerId),
                new CouponUsedPostRequestDTO { user_id = accountId, coupons = [new() { coupon_id = coupon }] },
                token: token
            )
        )?.coupons;

    private HttpResponse ChangeName(string name, string id = RosiesPlayerId) =>
        SendRequest(
            "/user/update",
            new UpdateRequest
            {
                corvane_id = id,
                password = "password",
                display_name = name,
            },
            id
        );

    private HttpResponse SendRequest(string url, object? body, string id = RosiesPlayerId, string? token = null, string key = "") =>
        _server.ProcessRequest(
            new(url, Body: body == null ? null : JsonUtils.SerializeWithRetries(body))
            {
                Headers =
                {
                    ["user-id"] = id,
                    ["Authorization"] = token ?? _tokens.GetValueOrDefault(id, ""),
                    ["Account-Key"] = key,
                },
            }
        );

    private static T? ReadResponse<T>(HttpResponse response)
        where T : class => response.IsSuccess ? JsonUtils.Deserialize<T>(response.Text) : null;
}
