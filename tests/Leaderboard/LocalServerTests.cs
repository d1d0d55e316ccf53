using Newtonsoft.Json.Linq;
using static RibbonRoom.ApiModels;

namespace Tests.LeaderboardTests;

/// <summary>The leaderboard server answers requests without a game.</summary>
public sealed class LocalServerTests : IDisposable
{
    private const int Unauthorized = 401,
        Forbidden = 403,
        NotFound = 404,
        NotAcceptable = 406,
        Conflict = 409;

    private const string TakenName = "mei_saturn";

    /// <summary>The number of rows on the leaderboard besides those of players.</summary>
    private const int BotCount = 199;
    private const string Secret = "a secret",
        Rosie = "a/b?c&d";

    private static readonly DateTime Start = new(2026, 5, 1, 12, 0, 0, DateTimeKind.Utc);

    private readonly HeadlessEngine _bench = new();
    private readonly InMemoryServerFiles _files = new();
    private LocalServer _server;
    private DateTime _now = Start;
    private readonly Dictionary<string, string> _tokens = [];

    public LocalServerTests() => _server = new(_files, LeaderboardBots.Load(), Secret, () => _now, () => "DE", key => key);

    public void Dispose() => _bench.Dispose();

    [Theory]
    [InlineData(1, 0, 200)]
    [InlineData(2, 0, 174)]
    [InlineData(16, 0, 100)]
    [InlineData(61, 0, 1)]
    [InlineData(1, 400, 200)]
    public void ThePlayerIsRankedByLevelBehindBotsOfTheSameLevel(int level, int days, int rank)
    {
        SignIn(Rosie, 1);
        _now = Start.AddDays(days);
        var response = SignIn(Rosie, level)!;
        Assert.Equal(rank, response.rank);
        Assert.InRange(response.rank_country, rank / 3, rank / 3 + 2);
    }

    [Fact]
    public void AWeekWithoutPlayingCostsAFewRanksAndAWrongClockCostsNoneForGood()
    {
        var before = SignIn(Rosie, 16)!.rank;
        _now = Start.AddDays(7);
        Assert.InRange(SignIn(Rosie, 16)!.rank, before, before + 3);
        const int LastPlace = BotCount + 1;
        _now = Start.AddYears(9);
        Assert.Equal(LastPlace, SignIn(Rosie, 16)!.rank);
        _now = Start;
        Assert.Equal(before, SignIn(Rosie, 16)!.rank);
    }

    [Fact]
    public void EachLeaderboardListsThePlayerAtHerRankWithoutTheIdOfHerDevice()
    {
        SignIn(Rosie, 20);
        var response = SignIn(Rosie, 20)!;
        foreach (
            var (url, rank) in new[]
            {
                ("/leaderboard/limit/100", response.rank),
                ("/leaderboard/country/DE/limit/100", response.rank_country),
            }
        )
        {
            var rows = Read<LeaderboardResponse>(SendRequest(url, body: null))!.items!;
            Assert.Equal(GetPublicId(Rosie), rows[rank - 1].id);
            Assert.True(rows.Zip(rows.Skip(1)).All(pair => pair.First.level >= pair.Second.level));
            Assert.DoesNotContain(rows, row => row.id == Rosie);
        }
    }

    [Theory]
    [InlineData(TakenName, Conflict)]
    [InlineData("<b>", NotAcceptable)]
    [InlineData("Rosie", 200)]
    public void ATakenOrInvalidNameIsRefusedAndAFreeOneIsKept(string name, int status)
    {
        SignIn(Rosie, 1);
        Assert.Equal(status, ChangeName(name).Status);
        Assert.Equal(status == 200 ? name : "", SignIn(Rosie, 1)!.display_name);
    }

    /// <summary>The id is shown on the splash screen, and the password can be derived from it. So neither may be enough.</summary>
    [Theory]
    [InlineData("/user/save", Unauthorized)]
    [InlineData("/user/social/login", Unauthorized)]
    [InlineData("/user/social/logout", Unauthorized)]
    [InlineData("/user/clear", Unauthorized)]
    [InlineData("/user/profile", Unauthorized)]
    [InlineData("/user/update", Unauthorized)]
    [InlineData("/user/score/submit", Unauthorized)]
    [InlineData("/user/login", Unauthorized)]
    [InlineData("/user/create", Unauthorized)]
    [InlineData("/user/login", NotFound, "unknown")]
    [InlineData("/user/score/submit", Unauthorized, "unknown")]
    public void AnIdWithoutItsTokenOrKeyGivesNoAccessToAnAccount(string path, int status, string id = Rosie)
    {
        SignIn(Rosie, 1);
        var before = _files.TextsByFileName.ToList();
        foreach (var (token, key) in new[] { ("", ""), ("guessed", "guessed"), (SignIn("Mae", 1)!.token!, "Mae's key") })
        {
            var request = SendRequest(path, CreateRequestForAnyUrl(id), token: token, key: key);
            Assert.Equal(status, request.Status);
        }
        Assert.All(before, file => Assert.Equal(file.Value, _files.TextsByFileName[file.Key]));
        Assert.True(SendRequest(path, CreateRequestForAnyUrl(Rosie), token: _tokens[Rosie]).IsSuccess);
    }

    [Fact]
    public void TheKeyRestoresALostTokenAndTheTokenReplacesTheKey()
    {
        var token = SignIn(Rosie, 1)!.token!;
        foreach (var path in new[] { "/user/create", "/user/login" })
            Assert.Equal(token, Read<LoginResponse>(SendRequest(path, CreateSignInRequest(Rosie, 1), token: "dead", key: "key"))!.token);
        Assert.Equal(
            token,
            Read<LoginResponse>(SendRequest("/user/login", CreateSignInRequest(Rosie, 1), token: token, key: "new"))!.token
        );
        Assert.Null(SignIn(Rosie, 1));
        Assert.Equal(token, SignIn(Rosie, 1, "new")!.token);
    }

    [Fact]
    public void TheFileOfAnAccountContainsNoSecretsAndIsDeletedWithTheAccount()
    {
        var token = SignIn(Rosie, 1, "new")!.token!;
        var (name, text) = Assert.Single(_files.TextsByFileName);
        Assert.Matches("^[0-9A-F]{64}[.]json$", name);
        foreach (var secret in new[] { token, "\"new\"", "\"password\"" })
            Assert.DoesNotContain(secret, text);
        Assert.True(SendRequest("/user/clear", CreateRequestForAnyUrl(Rosie)).IsSuccess);
        Assert.Empty(_files.TextsByFileName);
    }

    [Fact]
    public void PlayersOfAServerSeeEachOtherAndEachNameIsGivenOnce()
    {
        SignIn(Rosie, 5);
        ChangeName("Rosie");
        SignIn("player without a name", 9);
        SignIn("Mae", 1);
        Assert.Equal(Conflict, ChangeName("rosie", "Mae").Status);
        Assert.Equal(200, ChangeName("Maisie", "Mae").Status);
        // A player may change the case of her own name.
        Assert.Equal(200, ChangeName("ROSIE").Status);
        Assert.Equal(200, ChangeName("Rosie").Status);

        var rows = Read<LeaderboardResponse>(SendRequest("/leaderboard/limit/300", body: null, "Mae"))!.items!;
        Assert.Equal(BotCount + 2, rows.Count);
        Assert.Equal(5, Assert.Single(rows, row => row.display_name == "Rosie").level);
        Assert.Equal("Maisie", rows[^1].display_name);
        Assert.Equal(BotCount + 2, SignIn("Mae", 1)!.rank);
    }

    /// <summary>The player gets a new account. The damaged file is kept as a backup.</summary>
    [Fact]
    public void ADamagedAccountFileDoesNotLockThePlayerOut()
    {
        _server = new(new ServerFilesOnDisk(), LeaderboardBots.Load(), Secret, () => _now, () => "DE", key => key);
        SignIn(Rosie, 5);
        DataFiles.WriteText("town/" + DataFiles.ListFileNames("town/").Single(), "spoilt");
        Assert.Equal(5, SignIn(Rosie, 5)!.level);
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
        SignIn(Rosie, 2);
        Assert.Empty(GetMails(Rosie, SignIn(Rosie, 2)!.token!)!);
        var token = SignIn(Rosie, 3)!.token!;
        SignIn(Rosie, 4);
        var mail = Assert.Single(GetMails(Rosie, token)!);
        Assert.Equal([30, 5], mail.currencies!.Select(currency => currency.quantity));

        // A player who deletes her account and signs in again at a higher level does not get the mail twice.
        SendRequest("/user/clear", CreateRequestForAnyUrl(Rosie));
        Assert.Empty(GetMails(Rosie, SignIn(Rosie, 4)!.token!)!);
    }

    [Fact]
    public void OnlyThePlayersTokenOpensHerMailAndAUsedMailStaysUsed()
    {
        SignIn(Rosie, 2);
        var token = SignIn(Rosie, 3)!.token!;
        var mail = Assert.Single(GetMails(Rosie, token)!);
        var otherToken = SignIn("Mae", 1)!.token!;
        Assert.Null(GetMails(Rosie, otherToken));
        Assert.Null(GetMails(Rosie, ""));
        Assert.True(HasUnusedMail());
        for (var report = 0; report < 2; report++)
            Assert.Equal([mail.coupon_id], MarkMailAsUsed(mail.coupon_id, token)!);
        Assert.False(HasUnusedMail());
        Assert.Equal([], MarkMailAsUsed("unknown", token)!);
        Assert.Null(MarkMailAsUsed(mail.coupon_id, token, accountId: "Mae"));
        Assert.False(Assert.Single(GetMails(Rosie, token)!).is_active);
    }

    [Fact]
    public void TwoDevicesWithOneLinkedAccountGetTheSaveWithMoreProgress()
    {
        SignIn(Rosie, 9);
        SignIn("Mae", 2);
        Assert.Null(SendSave("/user/social/login", Rosie, 9, "first").new_board_data);
        Assert.Equal("first", SendSave("/user/social/login", "Mae", 2, "second").new_board_data);
        Assert.True(SendSave("/user/save", "Mae", 10, "third").is_updated);
        Assert.Equal("third", SendSave("/user/save", Rosie, 9, "first").new_board_data);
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
        SignIn(Rosie, 9);
        SendSave("/user/social/login", Rosie, 9, "first");
        if (hasLeft)
            SendSave("/user/social/logout", Rosie, 9, "first");
        var files = _files.TextsByFileName.Count;
        var (before, after) = (
            SendSave("/user/save", Rosie, 1, "old", accountId: account),
            SendSave("/user/save", Rosie, 10, "new", accountId: account)
        );
        Assert.Equal(isShared ? "first" : null, before.new_board_data);
        Assert.Equal((isShared, isLost), (after.is_updated, after.is_link_lost));
        Assert.Equal(files, _files.TextsByFileName.Count);
    }

    [Theory]
    [InlineData("friend", false)]
    [InlineData("another", true)]
    public void DeletingAnAccountDeletesOnlyTheSaveOfTheLinkedAccountThatTheGameNames(string account, bool isKept)
    {
        SignIn(Rosie, 9);
        SendSave("/user/social/login", Rosie, 9, "first");
        SendSave("/user/clear", Rosie, 9, "", accountId: account);
        Assert.Equal(isKept, _files.TextsByFileName.Count == 1);
    }

    /// <summary>The game may not have received the response to its login. Until it names the account again, the save may belong to somebody else.</summary>
    /// <param name="next">The next request of Rosie's game after her login.</param>
    [Theory]
    [InlineData(null, true)]
    [InlineData("/user/save", false)]
    [InlineData("/user/social/logout", false)]
    public void ASaveFoundByALoginIsDeletedWithTheAccountOnlyAfterAnotherRequestForIt(string? next, bool isKept)
    {
        SignIn("Mae", 9);
        SendSave("/user/social/login", "Mae", 9, "first");
        SignIn(Rosie, 2);
        SendSave("/user/social/login", Rosie, 2, "second");
        if (next != null)
            SendSave(next, Rosie, 2, "second");
        SendSave("/user/clear", Rosie, 2, "");
        Assert.Equal(isKept ? 2 : 1, _files.TextsByFileName.Count);
    }

    /// <summary>Accounts of older versions do not list the saves that belong to them.</summary>
    [Fact]
    public void AnAccountOfAnOlderVersionStillDeletesTheSaveThatItHadLinked()
    {
        SignIn(Rosie, 9);
        SendSave("/user/social/login", Rosie, 9, "first");
        SendSave("/user/social/logout", Rosie, 9, "first");
        foreach (var (name, text) in _files.TextsByFileName.ToList())
        {
            var kept = JObject.Parse(text);
            kept.Remove(nameof(LocalServerAccount.own_saves));
            _files.Write(name, $"{kept}");
        }
        SendSave("/user/clear", Rosie, 9, "");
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
    public void OfTwoSavesWithTheSameLevelTheLaterOneWinsUnlessOnlyItsMakeoverIsBehind(int level, int xp, int friend, int step, bool isKept)
    {
        SignIn(Rosie, 9);
        SendSave("/user/social/login", Rosie, 9, "first", 100, 3, 2);
        var response = SendSave("/user/save", Rosie, level, "second", xp, friend, step);
        Assert.Equal((isKept, isKept ? null : "first"), (response.is_updated, response.new_board_data));
    }

    [Fact]
    public void ALevelIsAcceptedOnlyWithAValidSignature()
    {
        var signature = LevelSignature.Create(5, 110, [100, 200], Secret);
        Assert.True(LevelSignature.IsValid(signature, 5, 110, Secret));
        Assert.False(LevelSignature.IsValid(signature, 50, 110, Secret));
        Assert.False(LevelSignature.IsValid(signature, 5, 110, "guessed"));
        Assert.False(LevelSignature.IsValid("no signature", 5, 110, Secret));
        Assert.False(LevelSignature.IsValid("", 5, 110, Secret));
    }

    [Theory]
    [InlineData(99, false)]
    [InlineData(100, true)]
    [InlineData(200, true)]
    [InlineData(201, false)]
    public void ASignatureIsValidOnlyForExperienceThatItsLevelCanHave(int xp, bool isValid) =>
        Assert.Equal(isValid, LevelSignature.IsValid(LevelSignature.Create(5, xp, [100, 200], Secret), 5, xp, Secret));

    [Fact]
    public void AnAccountNeedsAnIdAndALevelWithAValidSignature()
    {
        Assert.Equal(Forbidden, SendRequest("/user/create", CreateSignInRequest("", 2)).Status);
        var guessed = CreateSignInRequest(Rosie, 2);
        guessed.level = 60;
        Assert.Equal(Forbidden, SendRequest("/user/create", guessed).Status);
        Assert.Empty(_files.TextsByFileName);
    }

    [Fact]
    public void APlayerWhoBecomesATesterKeepsHerNameAndLevel()
    {
        SignIn(Rosie, 2);
        ChangeName("Rosie");
        var update = new UpdateRequest
        {
            corvane_id = Rosie,
            password = "password",
            is_tester = true,
        };
        var response = Read<LoginResponse>(SendRequest("/user/update", update))!;
        Assert.Equal((true, "Rosie"), (response.is_tester, response.display_name));
        Assert.Equal(2, Read<LoginResponse>(SendRequest("/user/score/submit", CreateSignInRequest(Rosie, 2)))!.level);
    }

    private LoginResponse? SignIn(string id, int level, string key = "key")
    {
        var response = Read<LoginResponse>(SendRequest("/user/create", CreateSignInRequest(id, level), token: "", key: key));
        if (response != null)
            _tokens[id] = response.token!;
        return response;
    }

    /// <summary>Creates a request with the fields of every URL, so that only missing rights can make it fail.</summary>
    private static Dictionary<string, object> CreateRequestForAnyUrl(string id) =>
        new()
        {
            ["corvane_id"] = id,
            ["password"] = "password",
            ["level"] = 1,
            ["xp"] = 10,
            ["kdw"] = LevelSignature.Create(1, 10, [0, 100], Secret),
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
            kdw = LevelSignature.Create(level, 10, [0, 100], Secret),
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
        Read<DataSaveResponse>(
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
        Read<ProfileResponse>(
            SendRequest(ApiConfig.GetProfileEndpoint(), new ProfileRequest { corvane_id = Rosie, password = "password" })
        )!.has_coupons;

    private List<CouponDTO>? GetMails(string id, string token) =>
        Read<CouponGetResponseDTO>(SendRequest(ApiConfig.GetCouponEndpoint(id), body: null, token: token))?.coupons;

    private List<string>? MarkMailAsUsed(string coupon, string token, string accountId = Rosie) =>
        Read<CouponUsedPostResponseDTO>(
            SendRequest(
                ApiConfig.GetUsedCouponEndpoint(Rosie),
                new CouponUsedPostRequestDTO { user_id = accountId, coupons = [new() { coupon_id = coupon }] },
                token: token
            )
        )?.coupons;

    private HttpResponse ChangeName(string name, string id = Rosie) =>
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

    private HttpResponse SendRequest(string url, object? body, string id = Rosie, string? token = null, string key = "") =>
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

    private static T? Read<T>(HttpResponse response)
        where T : class => response.IsSuccess ? JsonUtils.Deserialize<T>(response.Text) : null;
}
