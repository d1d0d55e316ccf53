/*
 * Runs a LocalServer inside the test process and checks its answers about accounts, names,
 * leaderboards, letters and shared games. Requests go through Ask, which sets the id, token and
 * key headers and calls ProcessRequest directly; Read turns a refused answer into null, so many
 * tests read null as "not allowed". SignIn comes first for an id, because it stores the token in
 * _tokens that Ask later sends for that id. The server reads its time from _now and, except in one
 * test, keeps its data in _files, so a test can move the clock or count and compare the stored
 * files.
 */
using Newtonsoft.Json.Linq;
using static RibbonRoom.ApiModels;

namespace Tests.LeaderboardTests;

/// <summary>The town answers requests without a game.</summary>
public sealed class TownServerTests : IDisposable
{
    /// <summary>
    /// The slash, question mark and ampersand in Rosie's id have a meaning in addresses, so the
    /// letter tests, which build an address from her id, also show that such an id arrives whole.
    /// </summary>
    private const string Secret = "a secret",
        Rosie = "a/b?c&d";

    private static readonly DateTime Start = new(2026, 5, 1, 12, 0, 0, DateTimeKind.Utc);

    private readonly HeadlessEngine _bench = new();
    private readonly InMemoryServerFiles _files = new();
    /// <summary>
    /// Not readonly, because the test with a spoilt account replaces it by a server that writes to
    /// the disk.
    /// </summary>
    private LocalServer _town;
    private DateTime _now = Start;
    /// <summary>
    /// The token last given to each id. SignIn fills it and Ask falls back on it when a caller
    /// passes no token.
    /// </summary>
    private readonly Dictionary<string, string> _tokens = [];

    /// <summary>
    /// The clock is passed as a function, so a later change of _now reaches the server that already
    /// exists. The country is fixed to DE, which is why the country board is asked for under that
    /// code.
    /// </summary>
    public TownServerTests() => _town = new(_files, LeaderboardBots.Load(), Secret, () => _now, () => "DE", key => key);

    public void Dispose() => _bench.Dispose();

    /// <summary>
    /// At level 1 all 199 rivals stand before her, which makes her 200th, and 400 days away can't
    /// push her any lower.
    /// </summary>
    [Theory]
    [InlineData(1, 0, 200)]
    [InlineData(2, 0, 174)]
    [InlineData(16, 0, 100)]
    [InlineData(61, 0, 1)]
    [InlineData(1, 400, 200)]
    public void Equals_stand_before_the_player(int level, int days, int place)
    {
        // The account begins at level 1 on the first day, so the second sign-in is a return after
        // the given number of days.
        SignIn(Rosie, 1);
        _now = Start.AddDays(days);
        var answer = SignIn(Rosie, level)!;
        Assert.Equal(place, answer.rank);
        // About a third of the players share her country. The division drops the remainder: place
        // 200 allows 66 to 68, and place 1 allows 0 to 2.
        Assert.InRange(answer.rank_country, place / 3, place / 3 + 2);
    }

    [Fact]
    public void A_week_away_costs_a_place_or_two_and_a_wrong_clock_nothing_for_good()
    {
        var before = SignIn(Rosie, 16)!.rank;
        _now = Start.AddDays(7);
        Assert.InRange(SignIn(Rosie, 16)!.rank, before, before + 3);
        // Nine years ahead she is last. Once the clock is right again she has her former place, so
        // nothing that followed from the wrong date may stay in her account.
        _now = Start.AddYears(9);
        Assert.Equal(200, SignIn(Rosie, 16)!.rank);
        _now = Start;
        Assert.Equal(before, SignIn(Rosie, 16)!.rank);
    }

    [Fact]
    public void Each_board_lists_the_player_at_her_place_and_names_nobodys_device()
    {
        SignIn(Rosie, 20);
        var answer = SignIn(Rosie, 20)!;
        foreach (
            var (url, rank) in new[] { ("/leaderboard/limit/100", answer.rank), ("/leaderboard/country/DE/limit/100", answer.rank_country) }
        )
        {
            // Ranks count from 1 and rows from 0, hence rank - 1. Rosie has given no name here and
            // still finds herself in the list she asks for.
            var rows = Read<LeaderboardResponse>(Ask(url, body: null))!.items!;
            Assert.Equal(GetPublicId(Rosie), rows[rank - 1].id);
            // Pairs each row with the next one, so levels may stay equal or fall down the list but
            // never rise.
            Assert.True(rows.Zip(rows.Skip(1)).All(pair => pair.First.level >= pair.Second.level));
            Assert.DoesNotContain(rows, row => row.id == Rosie);
        }
    }

    /// <summary>
    /// Only Rosie has an account here, so the name that answers 409 is taken before any other
    /// player arrives. After a refusal her name is still empty.
    /// </summary>
    [Theory]
    [InlineData("mei_saturn", 409)]
    [InlineData("<b>", 406)]
    [InlineData("Rosie", 200)]
    public void A_name_is_taken_refused_or_kept(string name, int status)
    {
        SignIn(Rosie, 1);
        Assert.Equal(status, Rename(name).Status);
        Assert.Equal(status == 200 ? name : "", SignIn(Rosie, 1)!.display_name);
    }

    /// <summary>The id stands on the splash screen, and every copy of the game can derive the password from it.</summary>
    [Theory]
    [InlineData("/user/save", 401)]
    [InlineData("/user/social/login", 401)]
    [InlineData("/user/social/logout", 401)]
    [InlineData("/user/clear", 401)]
    [InlineData("/user/profile", 401)]
    [InlineData("/user/update", 401)]
    [InlineData("/user/score/submit", 401)]
    [InlineData("/user/login", 401)]
    [InlineData("/user/create", 401)]
    [InlineData("/user/login", 404, "unknown")]
    [InlineData("/user/score/submit", 401, "unknown")]
    public void WhoKnowsAnIdOpensNothingWithIt(string path, int status, string id = Rosie)
    {
        // Both accounts are created with the key "key", so the third pair sends Mae's valid token
        // with a different key. With "key" it would carry Rosie's own key and could rightly open
        // her account.
        SignIn(Rosie, 1);
        // Copied before Mae signs in within the loop, so the comparison below covers Rosie's data
        // alone and Mae's new file doesn't disturb it.
        var before = _files.TextsByFileName.ToList();
        foreach (var (token, key) in new[] { ("", ""), ("guessed", "guessed"), (SignIn("Mae", 1)!.token!, "Mae's key") })
        {
            var request = Ask(path, Everything(id), token: token, key: key);
            Assert.Equal(status, request.Status);
        }
        Assert.All(before, file => Assert.Equal(file.Value, _files.TextsByFileName[file.Key]));
        // The same body with Rosie's token succeeds, which shows that the refusals came from the
        // token and key and not from an incomplete request.
        Assert.True(Ask(path, Everything(Rosie), token: _tokens[Rosie]).IsSuccess);
    }

    [Fact]
    public void HerKeyBringsALostTokenBackAndHerTokenBringsANewKey()
    {
        var token = SignIn(Rosie, 1)!.token!;
        // A token that is no longer valid does no harm as long as the key is right: both addresses
        // give back the token she had.
        foreach (var path in new[] { "/user/create", "/user/login" })
            Assert.Equal(token, Read<LoginResponse>(Ask(path, SignInRequest(Rosie, 1), token: "dead", key: "key"))!.token);
        // Here the token is right and the key is not yet known, so the new key replaces the old
        // one. The next sign-in with "key" therefore yields null, and the one with "new" works.
        Assert.Equal(token, Read<LoginResponse>(Ask("/user/login", SignInRequest(Rosie, 1), token: token, key: "new"))!.token);
        Assert.Null(SignIn(Rosie, 1));
        Assert.Equal(token, SignIn(Rosie, 1, "new")!.token);

        var (name, text) = Assert.Single(_files.TextsByFileName);
        Assert.Matches("^[0-9A-F]{64}[.]json$", name);
        // The key and the password are searched for with their quotation marks, as whole JSON
        // strings, so a longer word that merely contains them doesn't count.
        foreach (var told in new[] { token, "\"new\"", "\"password\"" })
            Assert.DoesNotContain(told, text);
        Assert.True(Ask("/user/clear", Everything(Rosie)).IsSuccess);
        Assert.Empty(_files.TextsByFileName);
    }

    [Fact]
    public void Players_of_one_server_find_each_other_and_names_are_given_once()
    {
        // The account without a name is missing from Mae's list: 199 rivals, Rosie and Maisie make
        // 201 rows, and Mae's rank of 201 doesn't count it either.
        SignIn(Rosie, 5);
        Rename("Rosie");
        SignIn("who has not said her name", 9);
        SignIn("Mae", 1);
        // Upper and lower case make no difference between two players' names, so "rosie" is taken
        // while Rosie has hers.
        Assert.Equal(409, Rename("rosie", "Mae").Status);
        Assert.Equal(200, Rename("Maisie", "Mae").Status);
        // One's own is free to be written better.
        Assert.Equal(200, Rename("ROSIE").Status);
        Assert.Equal(200, Rename("Rosie").Status);

        var rows = Read<LeaderboardResponse>(Ask("/leaderboard/limit/300", body: null, "Mae"))!.items!;
        Assert.Equal(201, rows.Count);
        Assert.Equal(5, Assert.Single(rows, row => row.display_name == "Rosie").level);
        Assert.Equal("Maisie", rows[^1].display_name);
        Assert.Equal(201, SignIn("Mae", 1)!.rank);
    }

    /// <summary>She begins anew, and what her account was stays for whoever can read it.</summary>
    [Fact]
    public void A_spoilt_account_locks_nobody_out()
    {
        _town = new(new ServerFilesOnDisk(), LeaderboardBots.Load(), Secret, () => _now, () => "DE", key => key);
        SignIn(Rosie, 5);
        // Single also demands that one account makes exactly one file on the disk.
        DataFiles.WriteText("town/" + DataFiles.ListFileNames("town/").Single(), "spoilt");
        Assert.Equal(5, SignIn(Rosie, 5)!.level);
        // Compares whole file contents, so an exact copy of the spoilt text has to remain. The
        // search starts in the folder above "town" and doesn't depend on where the copy is put.
        Assert.Contains(
            "spoilt",
            Directory
                .EnumerateFiles(Path.GetDirectoryName(DataFiles.GetPath("town"))!, "*", SearchOption.AllDirectories)
                .Select(file => File.ReadAllText(file))
        );
    }

    [Fact]
    public void The_letter_comes_once_with_level_3_and_only_her_token_opens_it()
    {
        SignIn(Rosie, 2);
        Assert.Empty(Post(Rosie, SignIn(Rosie, 2)!.token!)!);
        // Keeps the token from level 3; it still opens the letters after she has signed in again
        // at level 4, which brings no second letter.
        var token = SignIn(Rosie, 3)!.token!;
        SignIn(Rosie, 4);
        var letter = Assert.Single(Post(Rosie, token)!);
        Assert.Equal([30, 5], letter.currencies!.Select(currency => currency.quantity));

        var other = SignIn("Mae", 1)!.token!;
        // Another player's token and an empty one are refused outright, which gives null. That
        // differs from the empty list of a player who has no letters.
        Assert.Null(Post(Rosie, other));
        Assert.Null(Post(Rosie, ""));
        Assert.True(HasLetters());
        // Reporting the letter twice gives the same answer, so a device that missed the first
        // answer can repeat its report.
        for (var report = 0; report < 2; report++)
            Assert.Equal([letter.coupon_id], Use(letter.coupon_id, token)!);
        Assert.False(HasLetters());
        Assert.Equal([], Use("unknown", token)!);
        // Address and token are Rosie's but the body names Mae, and this contradiction is refused.
        Assert.Null(Use(letter.coupon_id, token, of: "Mae"));
        // A used letter stays in the list and is only marked as inactive.
        Assert.False(Assert.Single(Post(Rosie, token)!).is_active);

        // Whoever moved out and comes back at a higher level has had the present.
        Ask("/user/clear", Everything(Rosie));
        Assert.Empty(Post(Rosie, SignIn(Rosie, 4)!.token!)!);
    }

    [Fact]
    public void Two_devices_with_one_account_share_the_game_that_is_further_on()
    {
        // Both link to the same account, Link's default "friend". Rosie is first, so she gets no
        // board back; Mae, at level 2, is handed Rosie's. Once Mae has saved level 10, Rosie's
        // save at level 9 is answered with Mae's board.
        SignIn(Rosie, 9);
        SignIn("Mae", 2);
        Assert.Null(Link("/user/social/login", Rosie, 9, "first").new_board_data);
        Assert.Equal("first", Link("/user/social/login", "Mae", 2, "second").new_board_data);
        Assert.True(Link("/user/save", "Mae", 10, "third").is_updated);
        Assert.Equal("third", Link("/user/save", Rosie, 9, "first").new_board_data);
    }

    /// <summary>What the server has answered to a login or logout may never have come.</summary>
    /// <param name="hasLeft">She has unlinked the game since.</param>
    /// <param name="account">Which the save names.</param>
    [Theory]
    [InlineData(false, "friend", true, false)]
    [InlineData(true, "friend", true, false)]
    [InlineData(false, "", false, false)]
    [InlineData(false, "another", false, true)]
    public void EachSaveSaysWhetherTheGameIsLinked(bool hasLeft, string account, bool isShared, bool isLost)
    {
        SignIn(Rosie, 9);
        Link("/user/social/login", Rosie, 9, "first");
        if (hasLeft)
            Link("/user/social/logout", Rosie, 9, "first");
        var files = _files.TextsByFileName.Count;
        // The save at level 1 has to go first: it is behind the shared game and so gets "first"
        // back. The save at level 10 is ahead and shows whether it is accepted. Naming "friend"
        // works even after a logout, no account shares nothing, and "another" reports the link as
        // lost.
        var (before, after) = (Link("/user/save", Rosie, 1, "old", of: account), Link("/user/save", Rosie, 10, "new", of: account));
        Assert.Equal((isShared ? "first" : null, isShared, isLost), (before.new_board_data, after.is_updated, after.is_link_lost));
        // Saves that name no account or another one must not create a shared game of their own.
        Assert.Equal(files, _files.TextsByFileName.Count);
    }

    /// <summary>
    /// A shared game has a file apart from the account's. Leaving while naming "friend" removes
    /// both, whereas naming "another" leaves the shared game as the one remaining file.
    /// </summary>
    [Theory]
    [InlineData("friend", false)]
    [InlineData("another", true)]
    public void WhoLeavesTakesOnlyTheGameAlongThatHerAccountShares(string account, bool isKept)
    {
        SignIn(Rosie, 9);
        Link("/user/social/login", Rosie, 9, "first");
        Link("/user/clear", Rosie, 9, "", of: account);
        Assert.Equal(isKept, _files.TextsByFileName.Count == 1);
    }

    /// <summary>It may be a visitor's, who has not heard the answer.</summary>
    /// <param name="next">What Rosie's computer has sent since.</param>
    [Theory]
    [InlineData(null, true)]
    [InlineData("/user/save", false)]
    [InlineData("/user/social/logout", false)]
    public void TheGameThatALoginFindsIsHersToDeleteOnceSheHasNamedItsAccountAgain(string? next, bool isKept)
    {
        // Mae's account and the shared game are two files. If Rosie has only logged in, her
        // leaving keeps both; after a save or logout that names the account, the game goes too and
        // only Mae's file is left.
        SignIn("Mae", 9);
        Link("/user/social/login", "Mae", 9, "first");
        SignIn(Rosie, 2);
        Link("/user/social/login", Rosie, 2, "second");
        if (next != null)
            Link(next, Rosie, 2, "second");
        Link("/user/clear", Rosie, 2, "");
        Assert.Equal(isKept ? 2 : 1, _files.TextsByFileName.Count);
    }

    /// <summary>What an older version has kept doesn't say whose games have gone where.</summary>
    [Fact]
    public void WhoLinkedAndUnlinkedHerGameInAnOlderVersionStillDeletesIt()
    {
        SignIn(Rosie, 9);
        Link("/user/social/login", Rosie, 9, "first");
        Link("/user/social/logout", Rosie, 9, "first");
        // Works on a copy of the list because the loop writes the files back. Remove does nothing
        // where the property is absent, so each file can be treated alike.
        foreach (var (name, text) in _files.TextsByFileName.ToList())
        {
            var kept = JObject.Parse(text);
            kept.Remove(nameof(LocalServerAccount.own_saves));
            _files.Write(name, $"{kept}");
        }
        Link("/user/clear", Rosie, 9, "");
        Assert.Empty(_files.TextsByFileName);
    }

    /// <summary>She has spent coins, sold things and filled the board anew without coming any further.</summary>
    [Theory]
    [InlineData(9, 100, 3, 2, true)]
    [InlineData(9, 99, 1, 1, true)]
    [InlineData(9, 101, 1, 1, true)]
    [InlineData(9, 100, 3, 1, false)]
    [InlineData(9, 100, 4, 1, true)]
    public void OfTwoGamesOfOneLevelTheLaterIsKeptUnlessNothingButItsMakeoverIsBehind(int level, int xp, int friend, int step, bool isKept)
    {
        // The shared game has level 9, 100 xp, friend 3 and step 2. With 100, 3 and 1 only the
        // step is behind, so the save is refused and "first" comes back. With 99 xp or friend 4
        // something else differs as well, and the later save wins.
        SignIn(Rosie, 9);
        Link("/user/social/login", Rosie, 9, "first", 100, 3, 2);
        var answer = Link("/user/save", Rosie, level, "second", xp, friend, step);
        Assert.Equal((isKept, isKept ? null : "first"), (answer.is_updated, answer.new_board_data));
    }

    [Fact]
    public void A_level_without_its_proof_is_refused()
    {
        // The proof binds level, experience and secret: changing the level to 50 or the secret
        // makes it invalid. Text that is no proof at all gives false and no exception.
        var proof = LevelSignature.Create(5, 110, [100, 200], Secret);
        Assert.True(LevelSignature.IsValid(proof, 5, 110, Secret));
        Assert.False(LevelSignature.IsValid(proof, 50, 110, Secret));
        Assert.False(LevelSignature.IsValid(proof, 5, 110, "guessed"));
        Assert.False(LevelSignature.IsValid("no proof", 5, 110, Secret));
        Assert.False(LevelSignature.IsValid("", 5, 110, Secret));
    }

    /// <summary>
    /// Both ends of the range are included: from 100 to 200 a proof holds, at 99 and 201 it
    /// doesn't, although it was created for just that experience.
    /// </summary>
    [Theory]
    [InlineData(99, false)]
    [InlineData(100, true)]
    [InlineData(200, true)]
    [InlineData(201, false)]
    public void A_proof_is_worth_nothing_for_experience_that_its_level_cannot_have(int xp, bool holds) =>
        Assert.Equal(holds, LevelSignature.IsValid(LevelSignature.Create(5, xp, [100, 200], Secret), 5, xp, Secret));

    [Fact]
    public void ALevelMakesNoAccountAndATesterKeepsHerName()
    {
        Assert.Equal(403, Ask("/user/create", SignInRequest("", 2)).Status);
        var guessed = SignInRequest(Rosie, 2);
        // The proof was made for level 2, so raising the level afterwards leaves the two in
        // contradiction and the account is refused.
        guessed.level = 60;
        Assert.Equal(403, Ask("/user/create", guessed).Status);
        Assert.Empty(_files.TextsByFileName);

        SignIn(Rosie, 2);
        Rename("Rosie");
        // The update carries no display name, and that must leave the name she has untouched.
        var update = new UpdateRequest
        {
            corvane_id = Rosie,
            password = "password",
            is_tester = true,
        };
        var answer = Read<LoginResponse>(Ask("/user/update", update))!;
        Assert.Equal((true, "Rosie"), (answer.is_tester, answer.display_name));
        Assert.Equal(2, Read<LoginResponse>(Ask("/user/score/submit", SignInRequest(Rosie, 2)))!.level);
    }

    /// <summary>
    /// Sends an empty token, so an existing account opens only by its key. Returns null if refused,
    /// and then the token stored earlier stays in use.
    /// </summary>
    private LoginResponse? SignIn(string id, int level, string key = "key")
    {
        var answer = Read<LoginResponse>(Ask("/user/create", SignInRequest(id, level), token: "", key: key));
        if (answer != null)
            _tokens[id] = answer.token!;
        return answer;
    }

    /// <summary>Complete for each address.</summary>
    private static Dictionary<string, object> Everything(string id) =>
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

    /// <summary>
    /// The range from 0 to 100 contains the 10 xp sent, so the proof holds for whichever level is
    /// asked for.
    /// </summary>
    private static SigninRequest SignInRequest(string id, int level) =>
        new()
        {
            corvane_id = id,
            password = "password",
            level = level,
            xp = 10,
            kdw = LevelSignature.Create(level, 10, [0, 100], Secret),
        };

    /// <summary>
    /// The number friend becomes meta_level and step becomes meta_task_max; the text "friend" is
    /// the linked account. An empty account is sent as a password sign-in, that is, as no link.
    /// </summary>
    private DataSaveResponse Link(
        string url,
        string id,
        int level,
        string board,
        int xp = 0,
        int friend = 0,
        int step = 0,
        string of = "friend"
    ) =>
        Read<DataSaveResponse>(
            Ask(
                url,
                new DataSaveRequest
                {
                    corvane_id = id,
                    password = "password",
                    level = level,
                    xp = xp,
                    meta_level = friend,
                    meta_task_max = step,
                    auth_type = of == "" ? AuthType.PASSWORD : AuthType.FACEBOOK,
                    platform_uid = of,
                    board = board,
                },
                id
            )
        )!;

    private bool HasLetters() =>
        Read<ProfileResponse>(
            Ask(ApiConfig.GetProfileEndpoint(), new ProfileRequest { corvane_id = Rosie, password = "password" })
        )!.has_coupons;

    private List<CouponDTO>? Post(string id, string token) =>
        Read<CouponGetResponseDTO>(Ask(ApiConfig.GetCouponEndpoint(id), body: null, token: token))?.coupons;

    /// <summary>
    /// The address always names Rosie, while the parameter "of" changes only the id in the body, so
    /// a test can make the two disagree.
    /// </summary>
    private List<string>? Use(string coupon, string token, string of = Rosie) =>
        Read<CouponUsedPostResponseDTO>(
            Ask(
                ApiConfig.GetUsedCouponEndpoint(Rosie),
                new CouponUsedPostRequestDTO { user_id = of, coupons = [new() { coupon_id = coupon }] },
                token: token
            )
        )?.coupons;

    /// <summary>
    /// Returns the raw response, because the tests need to tell 409 and 406 apart, which Read would
    /// turn into the same null.
    /// </summary>
    private HttpResponse Rename(string name, string id = Rosie) =>
        Ask(
            "/user/update",
            new UpdateRequest
            {
                corvane_id = id,
                password = "password",
                display_name = name,
            },
            id
        );

    /// <summary>
    /// A null token means the last one stored for the id, while "" really sends an empty one. The
    /// id goes only into the header; a body names its own, so the two can differ. The empty default
    /// key doesn't replace the stored one: after a rename, signing in with "key" still works.
    /// </summary>
    private HttpResponse Ask(string url, object? body, string id = Rosie, string? token = null, string key = "") =>
        _town.ProcessRequest(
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
