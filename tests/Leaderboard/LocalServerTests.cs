/*
 * Tests the LocalServer without a network: SendRequest passes each request straight to
 * RespondToRequest, and ReadResponse turns a successful answer into an object and a refused one
 * into null. A test usually begins with SignIn, which creates or updates an account and remembers
 * its token, and later requests of that player send this token by default. The server keeps its
 * accounts and linked saves in _files, so many tests check the effect of a request by counting or
 * comparing these texts. Its clock reads _serverTime, which tests change to let the bots rise or
 * fall.
 */
using Newtonsoft.Json.Linq;
using static RibbonRoom.BackendApiModels;

namespace Tests.LeaderboardTests;

public sealed class LocalServerTests : IDisposable
{
    private const int UnauthorizedStatus = 401,
        ForbiddenStatus = 403,
        NotFoundStatus = 404,
        NotAcceptableStatus = 406,
        ConflictStatus = 409;

    /// <summary>
    /// No test gives this name to a player, so the conflict must come from the names that the
    /// server itself brings along.
    /// </summary>
    private const string TakenPlayerName = "mei_saturn";

    /// <summary>
    /// A player behind all bots has rank 199 + 1 = 200, as long as no other named player is ahead
    /// of her.
    /// </summary>
    private const int BotCount = 199,
        RankBehindAllBots = BotCount + 1;

    /// <summary>Players can link their game to an account of another service, to share one save between devices.</summary>
    private const string LinkAccountPath = "/user/social/login",
        UnlinkAccountPath = "/user/social/logout",
        UploadSavePath = "/user/save",
        DeleteAccountPath = "/user/clear",
        LinkedAccountId = "friend";

    /// <summary>
    /// The country in the path is the one that the server's country function returns in the
    /// constructor.
    /// </summary>
    private const string WorldLeaderboardPath = "/leaderboard/limit/100",
        CountryLeaderboardPath = "/leaderboard/country/DE/limit/100";

    /// <summary>
    /// The server and the test's requests must use the same key, or the server refuses the levels.
    /// The player's id contains characters with a meaning in URLs, so the mail endpoints only work
    /// if the id is escaped there and decoded by the server.
    /// </summary>
    private const string SigningKey = "a secret",
        RosiesPlayerId = "a/b?c&d";

    /// <summary>
    /// The bots' levels depend on the time, so the expected bot counts and ranks hold only for a
    /// fixed start.
    /// </summary>
    private static readonly DateTime ServerStartTime = new(2026, 5, 1, 12, 0, 0, DateTimeKind.Utc);

    private readonly HeadlessGame _game = new();
    private readonly InMemoryServerFiles _files = new();
    /// <summary>
    /// Not readonly, because the test with the damaged file replaces it by a server that writes to
    /// the disk.
    /// </summary>
    private LocalServer _server;
    private DateTime _serverTime = ServerStartTime;
    /// <summary>
    /// Holds the latest token of each player. SignIn fills it and SendRequest reads it.
    /// </summary>
    private readonly Dictionary<string, string> _tokensByPlayerId = [];

    /// <summary>
    /// The clock is passed as a function that reads the field at each call, so a test can move the
    /// time after the server was created.
    /// </summary>
    public LocalServerTests() => _server = new(_files, LeaderboardBots.Load(), SigningKey, () => _serverTime, () => "DE", key => key);

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// Bots of the player's own level rank ahead of her. At level 2, 173 bots have this level or a
    /// higher one, so her rank is 174 and her country rank must lie between 174 / 3 = 58 and 60.
    /// </summary>
    [Theory]
    [InlineData(1, BotCount)]
    [InlineData(2, 173)]
    [InlineData(16, 99)]
    [InlineData(61, 0)]
    public void ThePlayerIsRankedBehindAllBotsOfTheSameOrAHigherLevel(int level, int botsOfThisLevelOrHigher)
    {
        // The first sign-in creates the account at level 1, so the second one also shows that an
        // existing account takes over the new level and gets a new rank.
        SignIn(RosiesPlayerId, playerLevel: 1);
        var response = SignIn(RosiesPlayerId, level)!;
        int rank = botsOfThisLevelOrHigher + 1;
        Assert.Equal(rank, response.rank);
        AssertCountryRankMatchesWorldRank(rank, response.rank_country);
    }

    /// <summary>The levels of the bots rise with time.</summary>
    [Fact]
    public void APlayerWhoStaysAtLevelOneForAYearKeepsTheLastRank()
    {
        const int MoreThanAYear = 400;
        SignIn(RosiesPlayerId, playerLevel: 1);
        _serverTime = ServerStartTime.AddDays(MoreThanAYear);
        var response = SignIn(RosiesPlayerId, playerLevel: 1)!;
        Assert.Equal(RankBehindAllBots, response.rank);
        AssertCountryRankMatchesWorldRank(RankBehindAllBots, response.rank_country);
    }

    /// <summary>
    /// The range includes both ends. At the start 99 bots have level 16 or more, so the rank is 100
    /// and may be 100 to 103 a week later. It must not get better while the bots rise.
    /// </summary>
    [Fact]
    public void AWeekWithoutPlayingCostsAtMostThreeRanks()
    {
        var rankBefore = SignIn(RosiesPlayerId, playerLevel: 16)!.rank;
        _serverTime = ServerStartTime.AddDays(7);
        Assert.InRange(SignIn(RosiesPlayerId, playerLevel: 16)!.rank, rankBefore, rankBefore + 3);
    }

    /// <summary>
    /// With the clock nine years ahead, all bots have passed level 16. The old rank can only return
    /// if the bots' levels follow from the current time, and are not kept at the highest value they
    /// once had.
    /// </summary>
    [Fact]
    public void ThePlayerRegainsHerRankWhenAWrongClockIsCorrected()
    {
        var rankBefore = SignIn(RosiesPlayerId, playerLevel: 16)!.rank;
        _serverTime = ServerStartTime.AddYears(9);
        Assert.Equal(RankBehindAllBots, SignIn(RosiesPlayerId, playerLevel: 16)!.rank);
        _serverTime = ServerStartTime;
        Assert.Equal(rankBefore, SignIn(RosiesPlayerId, playerLevel: 16)!.rank);
    }

    /// <summary>
    /// Level 20 puts the player among the 100 listed rows, since even level 16 gives rank 100 at
    /// this time. A lower level could place her behind the list, and the index rank - 1 would fail.
    /// </summary>
    [Fact]
    public void EachLeaderboardListsThePlayerAtHerRankUnderHerPublicId()
    {
        var response = SignIn(RosiesPlayerId, playerLevel: 20)!;
        AssertPlayerIsListed(WorldLeaderboardPath, response.rank);
        AssertPlayerIsListed(CountryLeaderboardPath, response.rank_country);

        void AssertPlayerIsListed(string path, int rank)
        {
            var rows = GetLeaderboardRows(path);
            Assert.Equal(GetPublicPlayerId(RosiesPlayerId), rows[rank - 1].id);
            // The real id is part of what a player signs in with, so other players must only see
            // the public one.
            Assert.DoesNotContain(rows, row => row.id == RosiesPlayerId);
        }
    }

    [Theory]
    [InlineData(WorldLeaderboardPath)]
    [InlineData(CountryLeaderboardPath)]
    public void EachLeaderboardIsSortedByLevel(string path)
    {
        // The leaderboard requests send Rosie's token, which this sign-in provides.
        SignIn(RosiesPlayerId, playerLevel: 20);
        var levels = GetLeaderboardRows(path).Select(row => row.level).ToList();
        // Only the levels are compared, so rows of equal level may come in any order.
        Assert.Equal(levels.OrderDescending(), levels);
    }

    [Theory]
    [InlineData(TakenPlayerName, ConflictStatus)]
    [InlineData("<b>", NotAcceptableStatus)]
    public void ATakenOrInvalidNameIsRefused(string name, int expectedStatusCode)
    {
        SignIn(RosiesPlayerId, playerLevel: 1);
        Assert.Equal(expectedStatusCode, ChangePlayerName(name).StatusCode);
        // Signing in again returns the name that the server has stored, so this shows that the
        // refused name was not saved.
        Assert.Equal("", SignIn(RosiesPlayerId, playerLevel: 1)!.display_name);
    }

    [Fact]
    public void AnAvailableNameIsAccepted()
    {
        SignIn(RosiesPlayerId, playerLevel: 1);
        Assert.Equal(200, ChangePlayerName("Rosie").StatusCode);
        Assert.Equal("Rosie", SignIn(RosiesPlayerId, playerLevel: 1)!.display_name);
    }

    /// <summary>
    /// Others can see the player's id on the splash screen and derive the password from it, so both must not be enough for these requests.
    /// </summary>
    [Theory]
    [InlineData(UploadSavePath)]
    [InlineData(LinkAccountPath)]
    [InlineData(UnlinkAccountPath)]
    [InlineData(DeleteAccountPath)]
    [InlineData("/user/profile")]
    [InlineData("/user/update")]
    [InlineData("/user/score/submit")]
    [InlineData("/user/login")]
    [InlineData("/user/create")]
    public void APlayerIdWithoutItsTokenOrKeyGivesNoAccessToTheAccount(string path) =>
        AssertWrongTokensAndKeysAreRefused(path, RosiesPlayerId, UnauthorizedStatus);

    /// <summary>
    /// The two paths answer differently: a login with an unknown id reports that there is no such
    /// account, while a score for it is refused like one with a wrong token.
    /// </summary>
    [Theory]
    [InlineData("/user/login", NotFoundStatus)]
    [InlineData("/user/score/submit", UnauthorizedStatus)]
    public void AnUnknownPlayerIdGivesNoAccess(string path, int expectedStatusCode) =>
        AssertWrongTokensAndKeysAreRefused(path, "unknown", expectedStatusCode);

    /// <summary>
    /// Tries a request with no credentials, with guessed ones and with the token of another player.
    /// Each must give the expected status and leave the stored files as they were. The same request
    /// with the right token must then succeed, which shows that the earlier ones failed because of
    /// their credentials and not their content.
    /// </summary>
    private void AssertWrongTokensAndKeysAreRefused(string path, string playerId, int expectedStatusCode)
    {
        SignIn(RosiesPlayerId, playerLevel: 1);
        // The copy is needed because the dictionary changes with later writes.
        var filesBefore = _files.TextsByFileName.ToList();
        Assert.Equal(expectedStatusCode, SendRequest(path, CreateRequestBodyWithAllFields(playerId), token: "", key: "").StatusCode);
        Assert.Equal(
            expectedStatusCode,
            SendRequest(path, CreateRequestBodyWithAllFields(playerId), token: "guessed", key: "guessed").StatusCode
        );
        // This sign-in adds a file for Mae, so the check below goes through the files of the copy
        // and not through all current ones.
        var tokenOfOtherPlayer = SignIn("Mae", playerLevel: 1)!.token!;
        Assert.Equal(
            expectedStatusCode,
            SendRequest(path, CreateRequestBodyWithAllFields(playerId), token: tokenOfOtherPlayer, key: "Mae's key").StatusCode
        );
        Assert.All(filesBefore, file => Assert.Equal(file.Value, _files.TextsByFileName[file.Key]));

        // This must come last, because on the delete path it removes the account.
        Assert.True(SendRequest(path, CreateRequestBodyWithAllFields(RosiesPlayerId), token: _tokensByPlayerId[RosiesPlayerId]).IsSuccess);
    }

    /// <summary>
    /// The request sends a wrong token but the key that the account was created with. The server
    /// must return the existing token and not a new one, since other devices may still use it.
    /// </summary>
    [Theory]
    [InlineData("/user/create")]
    [InlineData("/user/login")]
    public void APlayerWithTheRightAccountKeyGetsTheLostTokenBack(string path)
    {
        var token = SignIn(RosiesPlayerId, playerLevel: 1, key: "key")!.token!;
        var response = SendRequest(path, CreateSignInRequest(RosiesPlayerId, playerLevel: 1), token: "lost", key: "key");
        Assert.Equal(token, ReadResponse<AccountResponse>(response)!.token);
    }

    /// <summary>
    /// The token proves who the player is, so the login may store a new key. SignIn sends no token,
    /// so afterwards only the key decides: the old one is refused with null and the new one returns
    /// the same token.
    /// </summary>
    [Fact]
    public void APlayerWithTheRightTokenCanReplaceTheAccountKey()
    {
        var token = SignIn(RosiesPlayerId, playerLevel: 1, key: "old key")!.token!;
        var response = SendRequest("/user/login", CreateSignInRequest(RosiesPlayerId, playerLevel: 1), token: token, key: "new key");
        Assert.Equal(token, ReadResponse<AccountResponse>(response)!.token);
        Assert.Null(SignIn(RosiesPlayerId, playerLevel: 1, key: "old key"));
        Assert.Equal(token, SignIn(RosiesPlayerId, playerLevel: 1, key: "new key")!.token);
    }

    /// <summary>
    /// The sign-in sends a password, a key and the player's id. None of the first two may be
    /// readable in the file, and the file's name must not show the id.
    /// </summary>
    [Fact]
    public void TheFileOfAnAccountContainsNoSecrets()
    {
        const string Key = "secret key";
        var token = SignIn(RosiesPlayerId, playerLevel: 1, Key)!.token!;
        var (name, text) = Assert.Single(_files.TextsByFileName);
        // The file name is a hash of the player's id.
        Assert.Matches("^[0-9A-F]{64}[.]json$", name);
        Assert.DoesNotContain(token, text);
        Assert.DoesNotContain(Key, text);
        Assert.DoesNotContain("\"password\"", text);
    }

    /// <summary>
    /// The account has no linked save here, so its own file is the only one and nothing may remain.
    /// </summary>
    [Fact]
    public void TheFileOfAnAccountIsDeletedWithTheAccount()
    {
        SignIn(RosiesPlayerId, playerLevel: 1);
        Assert.True(SendRequest(DeleteAccountPath, CreateRequestBodyWithAllFields(RosiesPlayerId)).IsSuccess);
        Assert.Empty(_files.TextsByFileName);
    }

    /// <summary>
    /// Mae's first request differs from Rosie's name only in case and is refused. The second one
    /// uses a free name, which shows that Mae may change her name and that only the conflict
    /// stopped her.
    /// </summary>
    [Fact]
    public void TwoPlayersCannotHaveTheSameName()
    {
        SignIn(RosiesPlayerId, playerLevel: 5);
        ChangePlayerName("Rosie");
        SignIn("Mae", playerLevel: 1);
        Assert.Equal(ConflictStatus, ChangePlayerName("rosie", "Mae").StatusCode);
        Assert.Equal(200, ChangePlayerName("Maisie", "Mae").StatusCode);
    }

    /// <summary>
    /// Names are compared without case, so the server must leave out the player's own account when
    /// it looks for a conflict. Otherwise she could never turn "Rosie" into "ROSIE".
    /// </summary>
    [Fact]
    public void APlayerCanChangeTheCaseOfHerOwnName()
    {
        SignIn(RosiesPlayerId, playerLevel: 5);
        ChangePlayerName("Rosie");
        Assert.Equal(200, ChangePlayerName("ROSIE").StatusCode);
        Assert.Equal(200, ChangePlayerName("Rosie").StatusCode);
    }

    [Fact]
    public void TheLeaderboardListsAllPlayersWithANameBesidesTheBots()
    {
        const int PlayersWithName = 2;
        SignIn(RosiesPlayerId, playerLevel: 5);
        ChangePlayerName("Rosie");
        SignIn("player without a name", playerLevel: 9);
        SignIn("Mae", playerLevel: 1);
        ChangePlayerName("Maisie", "Mae");

        // The limit of 300 is above the 201 expected rows, so no row is cut off. Mae asks for the
        // list herself and must still appear in it only once.
        var rows = ReadResponse<LeaderboardResponse>(SendRequest("/leaderboard/limit/300", body: null, "Mae"))!.items!;
        Assert.Equal(BotCount + PlayersWithName, rows.Count);
        Assert.Equal(5, Assert.Single(rows, row => row.display_name == "Rosie").level);
        // Mae has level 1, and everyone else of this level or a higher one is ahead of her.
        Assert.Equal("Maisie", rows[^1].display_name);
        // The nameless player of level 9 doesn't count for the rank either, or Mae would have rank
        // 202 instead of 201.
        Assert.Equal(BotCount + PlayersWithName, SignIn("Mae", playerLevel: 1)!.rank);
    }

    /// <summary>The player gets a new account. The damaged file is kept as a backup.</summary>
    [Fact]
    public void ADamagedAccountFileDoesNotLockThePlayerOut()
    {
        const string DamagedText = "spoilt";
        // The backup is made by the files on the disk, so the in-memory files can't be used for
        // this test.
        _server = new(new ServerFilesOnDisk(), LeaderboardBots.Load(), SigningKey, () => _serverTime, () => "DE", key => key);
        SignIn(RosiesPlayerId, playerLevel: 5);
        // One player has signed in, so the folder holds exactly one file. Single fails if that
        // changes.
        PlayerDataFiles.WriteText("town/" + PlayerDataFiles.ListFileNames("town/").Single(), DamagedText);
        // The damaged text can't be read as an account, so the server must create a new one under
        // the same id instead of refusing the player.
        Assert.Equal(5, SignIn(RosiesPlayerId, playerLevel: 5)!.level);
        // The search covers the parent folder and everything below it, so the test doesn't depend
        // on the name or place of the backup.
        Assert.Contains(
            DamagedText,
            Directory
                .EnumerateFiles(Path.GetDirectoryName(PlayerDataFiles.GetPath("town"))!, "*", SearchOption.AllDirectories)
                .Select(file => File.ReadAllText(file))
        );
    }

    /// <summary>
    /// The inbox is empty at level 2, gets the mail at level 3 and doesn't get another one at level
    /// 4. The first token is used to the end, since later sign-ins don't replace it.
    /// </summary>
    [Fact]
    public void TheWelcomeMailArrivesOnceAtLevelThree()
    {
        var token = SignIn(RosiesPlayerId, playerLevel: 2)!.token!;
        Assert.Empty(GetMailCoupons(RosiesPlayerId, token)!);
        SignIn(RosiesPlayerId, playerLevel: 3);
        SignIn(RosiesPlayerId, playerLevel: 4);
        var mail = Assert.Single(GetMailCoupons(RosiesPlayerId, token)!);
        const int EnergyInMail = 30,
            GemsInMail = 5;
        // The order matters in this comparison: energy comes first, then gems.
        Assert.Equal([EnergyInMail, GemsInMail], mail.currencies!.Select(currency => currency.quantity));
    }

    /// <summary>
    /// The deleted account leaves no record of its mail. The new account begins at level 4, already
    /// past the level of the welcome mail, and must start with an empty inbox.
    /// </summary>
    [Fact]
    public void APlayerWhoDeletesHerAccountAndReturnsAtAHigherLevelGetsNoSecondWelcomeMail()
    {
        ReceiveWelcomeMail();
        SendRequest(DeleteAccountPath, CreateRequestBodyWithAllFields(RosiesPlayerId));
        Assert.Empty(GetMailCoupons(RosiesPlayerId, SignIn(RosiesPlayerId, playerLevel: 4)!.token!)!);
    }

    [Fact]
    public void OnlyThePlayersTokenOpensHerMail()
    {
        var (mail, token) = ReceiveWelcomeMail();
        var otherToken = SignIn("Mae", playerLevel: 1)!.token!;
        // Null means that the server refused the request. An allowed request for an inbox without
        // mails would give an empty list.
        Assert.Null(GetMailCoupons(RosiesPlayerId, otherToken));
        Assert.Null(GetMailCoupons(RosiesPlayerId, token: ""));
        // The URL and the token are Rosie's, but the body names Mae. The server must refuse a
        // request whose ids don't match.
        Assert.Null(MarkMailAsUsed(mail.coupon_id, token, accountId: "Mae"));
    }

    [Fact]
    public void AMailThatIsMarkedAsUsedStaysUsed()
    {
        var (mail, token) = ReceiveWelcomeMail();
        Assert.True(HasUnusedInboxMail());
        // The answer lists the mails that are now marked. The repeated request must get the same
        // answer, or the game could not tell that its first report had arrived.
        Assert.Equal([mail.coupon_id], MarkMailAsUsed(mail.coupon_id, token)!);
        // The game repeats its report if the response got lost.
        Assert.Equal([mail.coupon_id], MarkMailAsUsed(mail.coupon_id, token)!);
        Assert.False(HasUnusedInboxMail());
        // A used mail stays in the list and is only marked as inactive.
        Assert.False(Assert.Single(GetMailCoupons(RosiesPlayerId, token)!).is_active);
    }

    /// <summary>
    /// The request itself is allowed, so the answer is an empty list and not null.
    /// </summary>
    [Fact]
    public void AnUnknownMailIsNotMarkedAsUsed()
    {
        var (_, token) = ReceiveWelcomeMail();
        Assert.Equal([], MarkMailAsUsed("unknown", token)!);
    }

    /// <summary>About every third bot is from the player's country.</summary>
    private static void AssertCountryRankMatchesWorldRank(int worldRank, int countryRank) =>
        Assert.InRange(countryRank, worldRank / 3, worldRank / 3 + 2);

    /// <summary>
    /// The first sign-in at level 2 is needed, because the mail comes when an existing account
    /// reaches level 3. An account that is created at level 4 gets none.
    /// </summary>
    private (CouponDTO Mail, string Token) ReceiveWelcomeMail()
    {
        SignIn(RosiesPlayerId, playerLevel: 2);
        var token = SignIn(RosiesPlayerId, playerLevel: 3)!.token!;
        return (Assert.Single(GetMailCoupons(RosiesPlayerId, token)!), token);
    }

    [Fact]
    public void TwoDevicesWithOneLinkedAccountGetTheSaveWithMoreProgress()
    {
        // Both devices need an account of their own first, because the link requests send its
        // token.
        SignIn(RosiesPlayerId, playerLevel: 9);
        SignIn("Mae", playerLevel: 2);
        // The first device that links the account provides the shared save.
        Assert.Null(SendSave(LinkAccountPath, RosiesPlayerId, playerLevel: 9, save: "save of level 9").new_board_data);
        // Mae's level 2 is less than the shared level 9, so she receives Rosie's save and her own
        // doesn't replace it.
        Assert.Equal("save of level 9", SendSave(LinkAccountPath, "Mae", playerLevel: 2, save: "save of level 2").new_board_data);

        // Level 10 beats level 9, so Mae's save becomes the shared one. Rosie then uploads level 9
        // and receives Mae's save in return.
        Assert.True(SendSave(UploadSavePath, "Mae", playerLevel: 10, save: "save of level 10").is_updated);
        Assert.Equal("save of level 10", SendSave(UploadSavePath, RosiesPlayerId, playerLevel: 9, save: "save of level 9").new_board_data);
    }

    /// <summary>
    /// If the response to a logout gets lost, the game still uses the linked account. So the server uses the account that the game names
    /// with each save.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ASaveThatNamesTheLinkedAccountIsSharedEvenAfterALogout(bool hasLoggedOut)
    {
        SignIn(RosiesPlayerId, playerLevel: 9);
        SendSave(LinkAccountPath, RosiesPlayerId, playerLevel: 9, save: "linked save");
        if (hasLoggedOut)
            SendSave(UnlinkAccountPath, RosiesPlayerId, playerLevel: 9, save: "linked save");
        // The shared save has level 9, between the levels 1 and 10 of the two saves that are sent
        // here. So the first must be answered with the shared save and the second must replace it.
        var (responseToOldSave, responseToNewSave) = SendSavesWithLessAndMoreProgress(accountNamedBySaves: LinkedAccountId);
        // The save with more progress wins.
        Assert.Equal("linked save", responseToOldSave.new_board_data);
        Assert.True(responseToNewSave.is_updated);
        Assert.False(responseToNewSave.is_link_lost);
    }

    /// <summary>
    /// The account is still linked on the server, but the saves don't name the link. The server
    /// must neither return the shared save nor change it, and it must not report a lost link,
    /// because the game doesn't claim to have one.
    /// </summary>
    [Fact]
    public void ASaveThatNamesNoLinkedAccountIsNotShared()
    {
        SignIn(RosiesPlayerId, playerLevel: 9);
        SendSave(LinkAccountPath, RosiesPlayerId, playerLevel: 9, save: "linked save");
        var (responseToOldSave, responseToNewSave) = SendSavesWithLessAndMoreProgress(accountNamedBySaves: "");
        Assert.Null(responseToOldSave.new_board_data);
        Assert.False(responseToNewSave.is_updated);
        Assert.False(responseToNewSave.is_link_lost);
    }

    /// <summary>
    /// The answers are as for a save without a linked account, except that the game is told about
    /// the lost link, because it believes in one that the server doesn't know.
    /// </summary>
    [Fact]
    public void IfASaveNamesAnAccountThatIsNotLinkedTheServerReportsTheLinkAsLost()
    {
        SignIn(RosiesPlayerId, playerLevel: 9);
        SendSave(LinkAccountPath, RosiesPlayerId, playerLevel: 9, save: "linked save");
        var (responseToOldSave, responseToNewSave) = SendSavesWithLessAndMoreProgress(accountNamedBySaves: "not linked");
        Assert.Null(responseToOldSave.new_board_data);
        Assert.False(responseToNewSave.is_updated);
        Assert.True(responseToNewSave.is_link_lost);
    }

    /// <summary>Neither save may create a new file.</summary>
    private (SaveUploadResponse Old, SaveUploadResponse New) SendSavesWithLessAndMoreProgress(string accountNamedBySaves)
    {
        var fileCount = _files.TextsByFileName.Count;
        // The old save must be sent first. If the save of level 10 came first and were accepted,
        // the old one would be answered with "new" and not with the save that the test has linked.
        var responseToOldSave = SendSave(UploadSavePath, RosiesPlayerId, playerLevel: 1, save: "old", linkedAccountId: accountNamedBySaves);
        var responseToNewSave = SendSave(
            UploadSavePath,
            RosiesPlayerId,
            playerLevel: 10,
            save: "new",
            linkedAccountId: accountNamedBySaves
        );
        Assert.Equal(fileCount, _files.TextsByFileName.Count);
        return (responseToOldSave, responseToNewSave);
    }

    [Fact]
    public void DeletingAnAccountDeletesTheSaveOfItsLinkedAccount()
    {
        SignIn(RosiesPlayerId, playerLevel: 9);
        // Rosie is the first to link this account, so the shared save comes from her and may be
        // deleted with her account.
        SendSave(LinkAccountPath, RosiesPlayerId, playerLevel: 9, save: "first");
        SendSave(DeleteAccountPath, RosiesPlayerId, playerLevel: 9, save: "", linkedAccountId: LinkedAccountId);
        Assert.Empty(_files.TextsByFileName);
    }

    [Fact]
    public void TheLinkedSaveIsKeptIfADeleteRequestNamesAnotherLinkedAccount()
    {
        SignIn(RosiesPlayerId, playerLevel: 9);
        SendSave(LinkAccountPath, RosiesPlayerId, playerLevel: 9, save: "first");
        SendSave(DeleteAccountPath, RosiesPlayerId, playerLevel: 9, save: "", linkedAccountId: "another");
        // Two files exist before the request, the account and the linked save. Only the account's
        // file may go.
        Assert.Single(_files.TextsByFileName);
    }

    /// <summary>
    /// If the response to the link request got lost, the game does not know about the linked save, which may belong to another player.
    /// </summary>
    [Fact]
    public void DeletingAnAccountRightAfterLinkingItKeepsTheLinkedSaveOfAnotherPlayer()
    {
        LinkMaeAndThenRosieToOneAccount();
        SendSave(DeleteAccountPath, RosiesPlayerId, playerLevel: 2, save: "");
        // Three files exist before: two accounts and the shared save, which Rosie has only
        // received from Mae. Deleting Rosie's account removes one of them.
        Assert.Equal(2, _files.TextsByFileName.Count);
    }

    /// <summary>A request after the link request shows that the game knows about the link.</summary>
    [Theory]
    [InlineData(UploadSavePath)]
    [InlineData(UnlinkAccountPath)]
    public void DeletingAnAccountDeletesTheLinkedSaveIfAnotherRequestFollowedTheLinkRequest(string requestAfterLinking)
    {
        LinkMaeAndThenRosieToOneAccount();
        // An upload of level 2 doesn't replace the shared save of level 9, but like a logout it
        // shows that the link is known. The delete request then removes Rosie's account and the
        // shared save, so only Mae's account is left.
        SendSave(requestAfterLinking, RosiesPlayerId, playerLevel: 2, save: "second");
        SendSave(DeleteAccountPath, RosiesPlayerId, playerLevel: 2, save: "");
        Assert.Single(_files.TextsByFileName);
    }

    /// <summary>
    /// The order and the levels decide whose save is shared. Mae links first and provides it, and
    /// Rosie's level 2 is too low to replace it. Afterwards there are three files: two accounts and
    /// one save.
    /// </summary>
    private void LinkMaeAndThenRosieToOneAccount()
    {
        SignIn("Mae", playerLevel: 9);
        SendSave(LinkAccountPath, "Mae", playerLevel: 9, save: "first");
        SignIn(RosiesPlayerId, playerLevel: 2);
        SendSave(LinkAccountPath, RosiesPlayerId, playerLevel: 2, save: "second");
    }

    /// <summary>Accounts of older versions do not list the saves that belong to them.</summary>
    [Fact]
    public void DeletingAnAccountOfAnOlderVersionDeletesItsLinkedSaveEvenAfterALogout()
    {
        SignIn(RosiesPlayerId, playerLevel: 9);
        SendSave(LinkAccountPath, RosiesPlayerId, playerLevel: 9, save: "first");
        // The logout ends the link before the account is deleted, so the server can't find the
        // save by the current link alone.
        SendSave(UnlinkAccountPath, RosiesPlayerId, playerLevel: 9, save: "first");
        RemoveListsOfOwnSaves();
        SendSave(DeleteAccountPath, RosiesPlayerId, playerLevel: 9, save: "");
        Assert.Empty(_files.TextsByFileName);

        void RemoveListsOfOwnSaves()
        {
            // The list is a copy, because writing a file changes the dictionary during the loop.
            foreach (var (name, text) in _files.TextsByFileName.ToList())
            {
                var fileOfOlderVersion = JObject.Parse(text);
                // The loop also meets the file of the linked save. Removing a property that a JSON
                // object doesn't have changes nothing.
                fileOfOlderVersion.Remove(nameof(LocalServerAccount.own_saves));
                _files.Write(name, $"{fileOfOlderVersion}");
            }
        }
    }

    /// <summary>
    /// After spending and selling, a later save can contain less than an earlier one. Makeover progress is only compared if the XP are
    /// equal.
    /// </summary>
    [Theory]
    [InlineData("the same progress", XpInFirstSave, CharacterLevelInFirstSave, MakeoverTaskNumberInFirstSave)]
    [InlineData("less of everything", XpInFirstSave - 1, CharacterLevelInFirstSave - 2, MakeoverTaskNumberInFirstSave - 1)]
    [InlineData("more XP only", XpInFirstSave + 1, CharacterLevelInFirstSave - 2, MakeoverTaskNumberInFirstSave - 1)]
    [InlineData("a later character", XpInFirstSave, CharacterLevelInFirstSave + 1, MakeoverTaskNumberInFirstSave - 1)]
    public void ALaterSaveOfTheSameLevelReplacesTheEarlierOne(string laterSave, int xp, int character, int task)
    {
        // The first save has XP 100, character 3 and task 2. With XP 99 the later save wins
        // although it has less of everything, because makeover progress doesn't count when the XP
        // differ. With equal XP, character 4 with task 1 wins, because the character is compared
        // before the task.
        var response = SendTwoSavesOfPlayerLevelNine(xp, character, task);
        Assert.True(response.is_updated, $"The later save has {laterSave}.");
        Assert.Null(response.new_board_data);
    }

    /// <summary>
    /// XP and character are equal to those of the first save, so the task decides: 1 is less than
    /// 2. The server keeps the first save and sends it back.
    /// </summary>
    [Fact]
    public void ALaterSaveWithTheSameXpIsRefusedIfItHasLessMakeoverProgress()
    {
        var response = SendTwoSavesOfPlayerLevelNine(XpInFirstSave, CharacterLevelInFirstSave, MakeoverTaskNumberInFirstSave - 1);
        Assert.False(response.is_updated);
        Assert.Equal("first", response.new_board_data);
    }

    private const int XpInFirstSave = 100,
        CharacterLevelInFirstSave = 3,
        MakeoverTaskNumberInFirstSave = 2;

    /// <summary>
    /// The link request stores the first save and the upload sends the second. Both have player
    /// level 9, so the level can't decide between them. The result is the answer to the upload.
    /// </summary>
    private SaveUploadResponse SendTwoSavesOfPlayerLevelNine(
        int xpInSecondSave,
        int characterLevelInSecondSave,
        int makeoverTaskNumberInSecondSave
    )
    {
        SignIn(RosiesPlayerId, playerLevel: 9);
        SendSave(
            LinkAccountPath,
            RosiesPlayerId,
            playerLevel: 9,
            save: "first",
            XpInFirstSave,
            CharacterLevelInFirstSave,
            MakeoverTaskNumberInFirstSave
        );
        return SendSave(
            UploadSavePath,
            RosiesPlayerId,
            playerLevel: 9,
            save: "second",
            xpInSecondSave,
            characterLevelInSecondSave,
            makeoverTaskNumberInSecondSave
        );
    }

    /// <summary>
    /// The signature fits only the level, XP and key it was created with. Text that is no
    /// signature, even an empty one, must give false and not an exception.
    /// </summary>
    [Fact]
    public void APlayerLevelIsAcceptedOnlyWithAValidSignature()
    {
        int[] xpRangeOfLevel = [100, 200];
        const int Level = 5,
            Xp = 110;
        var signature = PlayerLevelSignature.Create(Level, Xp, xpRangeOfLevel, SigningKey);
        Assert.True(PlayerLevelSignature.IsValid(signature, Level, Xp, SigningKey));
        Assert.False(PlayerLevelSignature.IsValid(signature, level: 50, Xp, SigningKey));
        Assert.False(PlayerLevelSignature.IsValid(signature, Level, Xp, "guessed key"));
        Assert.False(PlayerLevelSignature.IsValid("no signature", Level, Xp, SigningKey));
        Assert.False(PlayerLevelSignature.IsValid("", Level, Xp, SigningKey));
    }

    /// <summary>
    /// Both ends of the range belong to the level: 100 and 200 are valid, 99 and 201 are not.
    /// Create still returns a text for XP outside the range, and IsValid then refuses it.
    /// </summary>
    [Theory]
    [InlineData(99, false)]
    [InlineData(100, true)]
    [InlineData(200, true)]
    [InlineData(201, false)]
    public void APlayerLevelSignatureIsValidOnlyIfTheXpFitsTheLevel(int xp, bool isValid)
    {
        const int Level = 5;
        int[] xpRangeOfLevel = [100, 200];
        var signature = PlayerLevelSignature.Create(Level, xp, xpRangeOfLevel, SigningKey);
        Assert.Equal(isValid, PlayerLevelSignature.IsValid(signature, Level, xp, SigningKey));
    }

    [Fact]
    public void AnAccountIsNotCreatedWithoutAPlayerId()
    {
        // Only the id in the body is empty. The header still names Rosie, so the server must not
        // fall back to it.
        Assert.Equal(ForbiddenStatus, SendRequest("/user/create", CreateSignInRequest(playerId: "", 2)).StatusCode);
        Assert.Empty(_files.TextsByFileName);
    }

    [Fact]
    public void AnAccountIsNotCreatedIfTheSignatureOfItsLevelIsWrong()
    {
        // The level is changed after the request was signed, as a manipulated game would do.
        var request = CreateSignInRequest(RosiesPlayerId, playerLevel: 2);
        // The signature of the request is only valid for level 2.
        request.level = 60;
        Assert.Equal(ForbiddenStatus, SendRequest("/user/create", request).StatusCode);
        Assert.Empty(_files.TextsByFileName);
    }

    [Fact]
    public void APlayerWhoBecomesATesterKeepsHerNameAndLevel()
    {
        const int Level = 2;
        SignIn(RosiesPlayerId, Level);
        ChangePlayerName("Rosie");
        // The update names neither a display name nor a level. The server must leave such fields
        // as they are instead of clearing them.
        var update = new AccountUpdateRequest
        {
            corvane_id = RosiesPlayerId,
            password = "password",
            is_tester = true,
        };
        var response = ReadResponse<AccountResponse>(SendRequest("/user/update", update))!;
        Assert.True(response.is_tester);
        Assert.Equal("Rosie", response.display_name);
        Assert.Equal(
            Level,
            ReadResponse<AccountResponse>(SendRequest("/user/score/submit", CreateSignInRequest(RosiesPlayerId, Level)))!.level
        );
    }

    /// <summary>
    /// Creates the account or, if it exists, signs in and reports the level, so tests call it again
    /// to raise a level or to read the stored state. It sends no token, so an existing account
    /// opens only with its key. Returns null if the server refuses, and then keeps the token that
    /// was remembered before.
    /// </summary>
    private AccountResponse? SignIn(string playerId, int playerLevel, string key = "key")
    {
        var response = ReadResponse<AccountResponse>(
            SendRequest("/user/create", CreateSignInRequest(playerId, playerLevel), token: "", key: key)
        );
        if (response != null)
            _tokensByPlayerId[playerId] = response.token!;
        return response;
    }

    /// <summary>Contains the fields for all URLs, so a request can only fail because of missing rights.</summary>
    private static Dictionary<string, object> CreateRequestBodyWithAllFields(string playerId) =>
        new()
        {
            ["corvane_id"] = playerId,
            ["password"] = "password",
            ["level"] = 1,
            ["xp"] = 10,
            ["kdw"] = PlayerLevelSignature.Create(1, 10, [0, 100], SigningKey),
            ["auth_type"] = 3,
            ["platform_uid"] = LinkedAccountId,
            ["board"] = "board",
        };

    /// <summary>
    /// The XP are always 10 and the signed range is 0 to 100, so the signature is valid for
    /// whatever level a test asks for.
    /// </summary>
    private static SigninRequest CreateSignInRequest(string playerId, int playerLevel) =>
        new()
        {
            corvane_id = playerId,
            password = "password",
            level = playerLevel,
            xp = 10,
            kdw = PlayerLevelSignature.Create(playerLevel, 10, [0, 100], SigningKey),
        };

    /// <summary>
    /// Uploading, linking, unlinking and deleting all take this body, so the URL decides what
    /// happens. An empty linkedAccountId means that the save names no linked account. The player
    /// must have signed in before, because her remembered token is sent. A refused request gives
    /// null, so use this only where the server should accept.
    /// </summary>
    private SaveUploadResponse SendSave(
        string url,
        string playerId,
        int playerLevel,
        string save,
        int xp = 0,
        int characterLevel = 0,
        int makeoverTaskNumber = 0,
        string linkedAccountId = LinkedAccountId
    ) =>
        ReadResponse<SaveUploadResponse>(
            SendRequest(
                url,
                new SaveUploadRequest
                {
                    corvane_id = playerId,
                    password = "password",
                    level = playerLevel,
                    xp = xp,
                    meta_level = characterLevel,
                    meta_task_max = makeoverTaskNumber,
                    auth_type = linkedAccountId == "" ? AuthType.PASSWORD : AuthType.FACEBOOK,
                    platform_uid = linkedAccountId,
                    board = save,
                },
                playerId
            )
        )!;

    /// <summary>
    /// Works only after Rosie has signed in, because the request sends her token.
    /// </summary>
    private List<LeaderboardPlayer> GetLeaderboardRows(string path) =>
        ReadResponse<LeaderboardResponse>(SendRequest(path, body: null))!.items!;

    private bool HasUnusedInboxMail() =>
        ReadResponse<ProfileResponse>(
            SendRequest(BackendApiConfig.GetProfileEndpoint(), new ProfileRequest { corvane_id = RosiesPlayerId, password = "password" })
        )!.has_coupons;

    /// <summary>
    /// Returns null if the server refuses and an empty list if the player has no mail, so tests can
    /// tell the two apart.
    /// </summary>
    private List<CouponDTO>? GetMailCoupons(string playerId, string token) =>
        ReadResponse<CouponsResponseDTO>(SendRequest(BackendApiConfig.GetCouponListEndpoint(playerId), body: null, token: token))?.coupons;

    /// <summary>
    /// The URL always names Rosie. accountId changes only the id in the body, so a test can make
    /// the two differ.
    /// </summary>
    private List<string>? MarkMailAsUsed(string couponId, string token, string accountId = RosiesPlayerId) =>
        ReadResponse<UsedCouponsResponseDTO>(
            SendRequest(
                BackendApiConfig.GetCouponUseEndpoint(RosiesPlayerId),
                new UsedCouponsRequestDTO { user_id = accountId, coupons = [new() { coupon_id = couponId }] },
                token: token
            )
        )?.coupons;

    /// <summary>
    /// Returns the raw response, because tests check the status code of refused names.
    /// </summary>
    private HttpResponse ChangePlayerName(string name, string playerId = RosiesPlayerId) =>
        SendRequest(
            "/user/update",
            new AccountUpdateRequest
            {
                corvane_id = playerId,
                password = "password",
                display_name = name,
            },
            playerId
        );

    /// <summary>
    /// A null token stands for the remembered one, while an empty token is sent as it is, so a test
    /// can leave out the token on purpose. A player who never signed in also sends an empty one.
    /// The body is turned into JSON, so the server has to parse it as it would a game's request.
    /// </summary>
    private HttpResponse SendRequest(string url, object? body, string playerId = RosiesPlayerId, string? token = null, string key = "") =>
        _server.RespondToRequest(
            new(url, Body: body == null ? null : JsonUtils.SerializeWithRetries(body))
            {
                Headers =
                {
                    ["user-id"] = playerId,
                    ["Authorization"] = token ?? _tokensByPlayerId.GetValueOrDefault(playerId, ""),
                    ["Account-Key"] = key,
                },
            }
        );

    /// <summary>
    /// The text of a refused request is not read, so a test that needs the reason must look at the
    /// status code of the response.
    /// </summary>
    private static T? ReadResponse<T>(HttpResponse response)
        where T : class => response.IsSuccess ? JsonUtils.Deserialize<T>(response.Text) : null;
}
