/*
 * Runs a headless game against an in-memory server and checks what happens to saves, purchases,
 * mail and the account link when devices or players change. A test begins with StartOnNewDevice,
 * drives the game through helpers such as LogIn, LogOut, Restart and DeleteAccount, and then reads
 * the running game or the server's files. The server files outlive restarts and new devices, which
 * is how two devices meet. A second device is either a new HeadlessGame, created after the first
 * was disposed, or a swapped save file. Tests bend the server's behaviour through two fields that
 * StartServerAndPaymentStore consults on each request.
 */
using Tests.StartupTests;

namespace Tests.AccountTests;

/// <summary>
/// Two devices share a save through an account on a local server. If both have a save, the one with the higher player level replaces the
/// other.
/// </summary>
public sealed class SharedAccountTests : IDisposable
{
    /// <summary>
    /// The levels tell the tests whose save they are looking at, so they must differ:
    /// DeleteSharedSaveOnAnotherDevice finds a file by its level with Single. Mae's level must also
    /// stay the lower one, because sorted levels are compared with the list Mae, Ben.
    /// </summary>
    private const int LevelOfPlayerMae = 5,
        LevelOfPlayerBen = 9;

    /// <summary>
    /// The base address has no trailing slash, so cutting its length off a request's URL leaves a
    /// path that starts with a slash, such as /user/save.
    /// </summary>
    private const string BackendUrl = "https://backend.example",
        IdOfPlayerMae = "mae",
        IdOfPlayerBen = "ben";

    /// <summary>
    /// These IDs must exist in the game's package configuration, because StartPurchase looks a
    /// package up by its ID and uses the result without a null check.
    /// </summary>
    private const string GemPackProductId = "gems_1",
        OfferProductId = "double_treat";
    /// <summary>
    /// Both amounts must match what the game really gives. Two gem packs, for example, have to
    /// raise the player's gems by 2 * 80 = 160, and claiming the one mail by 5.
    /// </summary>
    private const int GemsInPack = 80,
        GemsInMail = 5;

    /// <summary>A safe collects gems that the player can then buy.</summary>
    private const string GemSafeProductId = "safe_1";
    /// <summary>
    /// Three different amounts show where the gems of a late payment come from. If the purchase
    /// began with 70 gems in the safe and the new save holds 90, a gain of 70 proves that the
    /// promise made at the start counted.
    /// </summary>
    private const int GemsInSafeOfThisDevice = 70,
        GemsInSafeOfOtherDevice = 90,
        GemsInOffer = 130;

    /// <summary>
    /// GetNewLoginReports builds texts of exactly this form from three fields of a report, so a
    /// change to its format must be repeated here.
    /// </summary>
    private const string LoginAnalyticsReportText = "is_delete=0 is_login=1 com.facebook_mae",
        LogoutAnalyticsReportText = "is_delete=0 is_login=0 com.facebook_mae",
        AccountDeletionAnalyticsReportText = "is_delete=1 is_login=0 com.facebook_mae";

    /// <summary>
    /// Both tests that cancel a login first run the game for this long, so the cancel button and
    /// the Escape key must work by then.
    /// </summary>
    private const float SecondsUntilLoginCanBeCanceled = 11;

    /// <summary>
    /// It lies above the 9 with which the tests log in, so the level of the shared save shows
    /// whether a later upload reached the server: 9 means no, 12 means yes.
    /// </summary>
    private const int PlayerLevelAfterLogin = 12;

    /// <summary>An unusual number of coins, by which tests recognize a save.</summary>
    private const int FirstDeviceCoinCount = 777;

    /// <summary>
    /// Recorded events are compared with this one as a whole, so all four values must match what
    /// the game raises. Keep them in step with the game: one test asserts that this event is
    /// absent, and it would not notice an outdated text.
    /// </summary>
    private static readonly AnalyticsEvents.ErrorOccurred s_failedLoginError = new(
        Type: "social_login",
        Location: "ourapi",
        Message: "SocialLogin: response unsuccessful",
        Code: 0
    );

    /// <summary>
    /// The server's whole memory. Each start creates a new server object over these same files, so
    /// accounts and saves remain when the game restarts or another device starts. Names of shared
    /// saves begin with "save-"; the other files hold data such as password hashes.
    /// </summary>
    private readonly InMemoryServerFiles _serverFiles = new();
    /// <summary>
    /// Receives the request with its full URL and the server's own response, and returns what the
    /// game gets; null means that no response arrives. It runs after the server has processed the
    /// request, so replacing the response does not undo what the server did. The field is read on
    /// each request, so a new function works without a restart.
    /// </summary>
    private Func<HttpRequest, HttpResponse, HttpResponse?> _modifyServerResponse = (_, response) => response;
    /// <summary>
    /// A request whose URL ends with this text gets status 500 and does not reach the server, so
    /// the server's files stay unchanged. With null, no request is refused this way.
    /// </summary>
    private string? _failingRequestUrlSuffix;
    /// <summary>
    /// Null until a test needs purchases. A new store reaches the game only through
    /// StartServerAndPaymentStore, so tests assign it before a restart or a change of device.
    /// </summary>
    private ShopTests.ScriptedPaymentStore? _paymentStore;
    /// <summary>
    /// Set by StartOnNewDevice, which each test must reach before it uses another helper and before
    /// Dispose runs.
    /// </summary>
    private HeadlessGame _game = null!;

    /// <summary>
    /// Looked up in the running game on each access, so it still gives the current link after a
    /// restart. A reference kept in a variable might not.
    /// </summary>
    private AccountLinkEntity AccountLink => _game.GameRoot.AccountLinkController.AccountLinkEntity!;

    /// <summary>
    /// Skips spawners that cannot be moved and throws if the board has no movable one.
    /// </summary>
    private ItemEntity FirstSpawnerOnBoard => _game.Board.SpawnerControl.Spawners.First(item => item.Entity.IsMovable()).Entity;

    /// <summary>
    /// Single throws unless the server has exactly one shared save, so reading the level also
    /// checks that there is no second save and that the save was not deleted.
    /// </summary>
    private int PlayerLevelInSharedSave => PlayerLevelsBySharedSaveFile.Single().Value;

    /// <summary>
    /// Parses the server's files anew on each access and skips those that are not saves. The key is
    /// the full file name, so that callers can remove or compare that file.
    /// </summary>
    private Dictionary<string, int> PlayerLevelsBySharedSaveFile =>
        _serverFiles
            .TextsByFileName.Where(file => file.Key.StartsWith("save-"))
            .ToDictionary(file => file.Key, file => JsonUtils.Deserialize<LocalServerSave>(file.Value)!.level);

    /// <summary>
    /// The test framework creates a new instance for each test case and calls this at its end.
    /// Games that a test replaced along the way are disposed by the test itself, so this ends the
    /// last one.
    /// </summary>
    public void Dispose() => _game.Dispose();

    /// <summary>
    /// The login on the first device puts its level 9 save on the server. The second device uses
    /// the same account, because StartOnNewDevice selects Mae, and its own level 2 loses against
    /// the 9.
    /// </summary>
    [Fact]
    public void ASecondDeviceContinuesTheSaveOfTheFirst()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        Assert.Equal(9, _game.User.Level);
        Assert.Equal(AuthType.FACEBOOK, AccountLink.AuthType);
        Assert.Equal("com.facebook_mae", AccountLink.FacebookUserID);
        _game.Dispose();

        StartOnNewDevice(deviceNumber: 2, playerLevel: 2);
        LogIn();
        Assert.Equal(9, _game.User.Level);
        Assert.False(AccountLink.IsAnonymous());
    }

    [Fact]
    public void PortraitsOfAReplacedSaveAreDeleted()
    {
        const int FirstCharacter = 1;
        // The game does not create this file again, because the second character is not unlocked in the other save.
        const string PortraitFileOfSecondCharacter = "Portraits/character_2.png";
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        _game.Dispose();

        StartOnNewDevice(deviceNumber: 2, playerLevel: 2);
        var portraitOfReplacedSave = GetPortraitOfFirstCharacter();
        // One byte is enough, because the test only asks whether the file still exists.
        PlayerDataFiles.WriteBytes(PortraitFileOfSecondCharacter, [1]);
        LogIn();
        // NotSame compares references, so a portrait that was created again passes even if it
        // looks the same as before.
        Assert.NotSame(portraitOfReplacedSave, GetPortraitOfFirstCharacter());
        Assert.False(PlayerDataFiles.Exists(PortraitFileOfSecondCharacter));

        Sprite? GetPortraitOfFirstCharacter() => _game.GameRoot.AvatarPortraitController.GetPortrait(FirstCharacter).Sprite;
    }

    [Fact]
    public void TheGameContinuesWithoutAnAccountAfterALogout()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        LogOut();
        Assert.Equal(9, _game.User.Level);
        Assert.Equal("", $"{AccountLink.FacebookUserID}");
        Assert.True(AccountLink.IsAnonymous());
    }

    [Fact]
    public void LoginsAndLogoutsAreReported()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        LogOut();
        Assert.Equal([LoginAnalyticsReportText, LogoutAnalyticsReportText], GetNewLoginReports());
    }

    /// <summary>
    /// The whole sequence of reports is compared, so an additional logout report next to that of
    /// the deletion would fail the test.
    /// </summary>
    [Fact]
    public void AnAccountDeletionIsReportedInsteadOfTheLogout()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        DeleteAccount();
        Assert.Equal([LoginAnalyticsReportText, AccountDeletionAnalyticsReportText], GetNewLoginReports());
    }

    [Fact]
    public void DeletingTheAccountAfterALogoutKeepsTheSaveAndTheLeaderboardsButNotTheMail()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        LogOut();
        DeleteAccount();
        AssertDeletionIsConfirmed();
        Restart();
        Assert.Equal(9, _game.User.Level);
        // The leaderboards need no linked account, but the mail belonged to the deleted account.
        Assert.True(_game.GameRoot.BackendAccountController.LeaderboardEntity.AreLeaderboardsLoaded);
        // The count would be 1 if the mail were still offered, as it is for an unclaimed mail in
        // MailThatWasClaimedInAReplacedSaveCanBeClaimedAgain.
        Assert.Equal(0, InboxService.GetMailCount());

        static void AssertDeletionIsConfirmed()
        {
            Assert.NotNull(HeadlessEngine.FindVisibleNode("CheckMarkIcon"));
            Assert.True(BackendClient.IsAccountDeleted);
        }
    }

    /// <summary>
    /// The other device holds a level 8 save and the server one with level 9, so the server's save
    /// must win. The coins are set after the last restart, so they can only get to the server when
    /// the game closes.
    /// </summary>
    [Fact]
    public void ProgressContinuesOnTheOtherDeviceAfterTheGameWasClosed()
    {
        var saveOfOtherDevice = ReachLevel9AndGetOlderSaveOfOtherDevice();
        _game.User.Coin = FirstDeviceCoinCount;
        _game.Close();
        ContinueOnOtherDevice(saveOfOtherDevice);
        Assert.Equal(FirstDeviceCoinCount, _game.User.Coin);
    }

    /// <summary>
    /// The game is not closed here. ContinueOnOtherDevice ends it with a simulated crash, so the
    /// coins can only arrive through the upload that the minimizing causes.
    /// </summary>
    [Fact]
    public void ProgressContinuesOnTheOtherDeviceAfterTheWindowWasMinimized()
    {
        var saveOfOtherDevice = ReachLevel9AndGetOlderSaveOfOtherDevice();
        _game.User.Coin = FirstDeviceCoinCount;
        // Minimizing the window uploads the save.
        _game.MinimizeWindowFor(1);
        ContinueOnOtherDevice(saveOfOtherDevice);
        Assert.Equal(FirstDeviceCoinCount, _game.User.Coin);
    }

    [Fact]
    public void ProgressContinuesOnTheOtherDeviceEvenIfTheServerRejectsTheTokenOfThatDevice()
    {
        var saveOfOtherDevice = ReachLevel9AndGetOlderSaveOfOtherDevice();
        _game.User.Coin = FirstDeviceCoinCount;
        _game.Close();
        // This follows the close on purpose, so that the upload with the coins still had a valid
        // token. Only the start on the other device then meets a rejection.
        MakeServerRejectTokensOfAllDevices();
        ContinueOnOtherDevice(saveOfOtherDevice);
        // Gives the game time to recover from the rejected token. The two tests above need no such
        // wait and read the coins directly after the start.
        WaitUntilIdle();
        Assert.Equal(FirstDeviceCoinCount, _game.User.Coin);
    }

    /// <summary>An update has reduced the player's experience, but the save on the server still has the higher value.</summary>
    [Fact]
    public void TheServerDoesNotReplaceASaveWhoseExperienceWasReducedByAnUpdate()
    {
        const int Level = 5,
            ExperienceInLevel = 80;
        StartOnNewDevice(deviceNumber: 1, Level);
        LogIn();
        // The total changes by the same difference as the experience within the level, so the two
        // stay consistent. With 30 in the level, for example, the total grows by 50 and the
        // level's value becomes 80.
        _game.User.TotalXP += ExperienceInLevel - _game.User.LevelXP;
        _game.User.LevelXP = ExperienceInLevel;
        PretendThatLevelNeededTenTimesAsMuchExperienceBeforeUpdate();
        Restart();
        // At most 40 of the 80 may remain, which proves that the restart really reduced the
        // experience. Without that, the rest of the test would show nothing about a reduced save.
        Assert.InRange(_game.User.LevelXP, 0, ExperienceInLevel / 2);

        _game.User.Coin = FirstDeviceCoinCount;
        // Minimizing the window uploads this save.
        _game.MinimizeWindowFor(1);
        WaitUntilIdle();
        Restart();
        // Had the server's earlier save with more experience won, it would have brought back the
        // old number of coins.
        Assert.Equal(FirstDeviceCoinCount, _game.User.Coin);
        Assert.True(_game.AcceptsInput);

        void PretendThatLevelNeededTenTimesAsMuchExperienceBeforeUpdate()
        {
            var save = _game.GameRoot.PlayerSave;
            // The saved range belongs to the current level and is now ten times as large. At the
            // next start the game has to notice this and reduce the experience within the level.
            save.LastLegacyLevelXPRange *= 10;
            save.LastLegacyLevelXPRangeLevel = Level;
        }
    }

    /// <param name="additionalMakeoverSteps">The number of makeover steps that only the save of the first device has.</param>
    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void EachDeviceKeepsItsSaveIfBothHaveTheSameLevelButDifferentExperience(int additionalMakeoverSteps)
    {
        // Both devices begin with this same level 9 save. The first then gains 5 experience and,
        // in one case, a makeover step. Unlike in the next test, where the experience is equal,
        // the additional step must not let one save replace the other.
        var saveOfOtherDevice = LogInOnFirstDeviceAndGetSave();
        _game.SetMakeoverProgress(character: 1, additionalMakeoverSteps);
        const int AdditionalExperience = 5;
        _game.User.TotalXP += AdditionalExperience;
        _game.User.Coin = FirstDeviceCoinCount;
        Restart();
        AssertFirstDeviceHasItsOwnSave();
        // The argument is swapped by reference. After this call it holds the first device's save,
        // after the next call the second's again, so the same line goes back and forth.
        SwitchToOtherDevice(ref saveOfOtherDevice);
        AssertSecondDeviceHasItsOwnSave();

        // Both saves were uploaded when the game closed.
        SwitchToOtherDevice(ref saveOfOtherDevice);
        AssertFirstDeviceHasItsOwnSave();
        SwitchToOtherDevice(ref saveOfOtherDevice);
        AssertSecondDeviceHasItsOwnSave();

        void AssertFirstDeviceHasItsOwnSave() => Assert.Equal(FirstDeviceCoinCount, _game.User.Coin);

        void AssertSecondDeviceHasItsOwnSave() => Assert.NotEqual(FirstDeviceCoinCount, _game.User.Coin);
    }

    /// <summary>
    /// Turns 0 and 2 run the first device and turns 1 and 3 the second. In turn 1 the second
    /// device's save, which lacks the makeover step, must be replaced, and the later turns check
    /// that the result lasts.
    /// </summary>
    [Fact]
    public void BothDevicesContinueTheSaveWithMoreMakeoverStepsIfTheExperienceIsEqual()
    {
        var saveOfSecondDevice = LogInOnFirstDeviceAndGetSave();
        _game.SetMakeoverProgress(character: 1, completedTaskCount: 1);
        _game.User.Coin = FirstDeviceCoinCount;
        // Both devices continue the save of the first one.
        for (var turn = 0; turn < 4; turn++)
        {
            Restart();
            Assert.Equal(FirstDeviceCoinCount, _game.User.Coin);
            // Leaves the game stopped with the other save in the file. The restart at the
            // beginning of the next turn starts it.
            CloseGameAndSwapSaves(ref saveOfSecondDevice);
        }
    }

    /// <summary>
    /// The restart after the login makes the returned text a save of a linked account that was also
    /// written to the file. Tests use it as the starting point of the second device, while the
    /// first goes on playing.
    /// </summary>
    private string LogInOnFirstDeviceAndGetSave()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        Restart();
        return ReadSaveFile();
    }

    /// <param name="delaySeconds">The delay of the server's responses in seconds.</param>
    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void PurchasesOfADeviceAreKeptWhenTheSaveOfAnotherDeviceReplacesItsSave(float delaySeconds)
    {
        var gemsBefore = StartWithPaymentStoreAndGetGemCount();
        // The sum for two packs: with 100 gems before, 260 are expected after both purchases.
        var gemsWithPurchases = gemsBefore + 2 * GemsInPack;
        // Read before the purchases, so the second device knows nothing of them, as the check in
        // ReachLevel10OnSecondDevice confirms.
        var saveOfOtherDevice = ReadSaveFile();
        BuyTwoGemPacksOnFirstDevice();
        ReachLevel10OnSecondDevice();

        _modifyServerResponse = (_, response) => response with { SimulatedDelaySeconds = delaySeconds };
        SwitchToOtherDevice(ref saveOfOtherDevice);
        // Long enough for the responses in both cases, even when each one takes three seconds.
        _game.RunFor(12);
        Assert.Equal(10, _game.User.Level);
        Assert.Equal(gemsWithPurchases, _game.User.Gem);
        AssertOnePopupThanksForBothPurchases();
        // A second start shows that the purchases became part of the new save and are not added
        // once more.
        Restart();
        Assert.Equal(10, _game.User.Level);
        Assert.Equal(gemsWithPurchases, _game.User.Gem);

        void BuyTwoGemPacksOnFirstDevice()
        {
            var store = _paymentStore!;
            // The two transaction IDs differ, so the same product counts as two purchases.
            store.ReportPurchase(GemPackProductId, "transaction 1");
            store.ReportPurchase(GemPackProductId, "transaction 2");
            _game.RunFor(5);
            Assert.Equal(gemsWithPurchases, _game.User.Gem);
            Assert.Equal(2, store.ConfirmedOrders.Count);
        }

        void ReachLevel10OnSecondDevice()
        {
            SwitchToOtherDevice(ref saveOfOtherDevice);
            // Both saves are still at level 9, so the second device keeps its own, without the
            // purchases. Level 10 and the restart then put a save on the server that beats the
            // first device's.
            Assert.Equal(gemsBefore, _game.User.Gem);
            _game.User.Level = 10;
            Restart();
        }

        void AssertOnePopupThanksForBothPurchases()
        {
            Assert.Equal(nameof(PurchaseCompletePopup), _game.PopupName);
            // Closing the popup must not open another one for the second purchase. The following
            // six seconds also give the displayed gem counter time to reach the real number.
            _game.PressKey(Key.Escape);
            _game.RunFor(6);
            Assert.False(PopupManager.IsPopupActive<PurchaseCompletePopup>());
            Assert.Equal(gemsWithPurchases, _game.GameRoot.CurrencyCounters.DisplayedGems);
        }
    }

    /// <summary>The purchases move to each save that replaces the previous one.</summary>
    [Fact]
    public void PurchasesThatMoveToAnotherSaveAreAnnouncedOnlyTheFirstTime()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        HeadlessGame.EnableGameFeatures("SeasonPass", "Safe");
        LogIn();
        _paymentStore = new();
        Restart();
        var saveOfOtherDevice = ReadSaveFile();
        // Each product's ID serves as its transaction ID too, which keeps the four transactions
        // apart.
        foreach (var product in (string[])[GemPackProductId, "gems_2", "energy_pack", "season_gold_pass"])
            _paymentStore.ReportPurchase(product, product);
        _game.RunFor(5);
        var gems = _game.User.Gem;

        // In the first round the second device rises from level 9 to 10 and its save replaces the
        // first's, which takes over the purchases. In the next round the second device rises to 11
        // and the same purchases have to move again, this time without a popup.
        var firstAnnouncements = ReplaceSaveAndGetAnnouncements();
        Assert.Equal([nameof(PurchaseCompletePopup), nameof(SeasonPassPurchaseSuccessPopup)], firstAnnouncements);
        AssertPurchasesAreKept();
        var laterAnnouncements = ReplaceSaveAndGetAnnouncements();
        Assert.Empty(laterAnnouncements);
        AssertPurchasesAreKept();

        // The second device gets the higher level, so its save replaces the other.
        IEnumerable<string> ReplaceSaveAndGetAnnouncements()
        {
            SwitchToOtherDevice(ref saveOfOtherDevice);
            _game.User.Level++;
            Restart();
            SwitchToOtherDevice(ref saveOfOtherDevice);
            List<string> openedPopups = [];
            // The condition is never met, so the game goes on closing popups while the callback
            // notes the name of the current one.
            _game.ClosePopupsUntil(() =>
            {
                openedPopups.Add(_game.PopupName);
                return false;
            });
            // Keeps the two popups that announce purchases and sorts their names, so the expected
            // list must be in alphabetical order rather than the order of opening.
            return openedPopups.Where(name => name is nameof(PurchaseCompletePopup) or nameof(SeasonPassPurchaseSuccessPopup)).Order();
        }

        void AssertPurchasesAreKept()
        {
            Assert.Equal(gems, _game.User.Gem);
            Assert.Equal(gems, _game.GameRoot.CurrencyCounters.DisplayedGems);
            Assert.True(CurrentGame.Season is { SavedSeasonProgress.IsPaid: true }, "The season pass is lost");
        }
    }

    /// <summary>
    /// Before the payment is confirmed, the save of another device replaces this one. There, the safe holds more gems, and the offers have
    /// ended.
    /// </summary>
    [Theory]
    [InlineData(GemSafeProductId, GemsInSafeOfThisDevice, false)]
    [InlineData(GemSafeProductId, GemsInSafeOfThisDevice, true)]
    [InlineData(OfferProductId, GemsInOffer, true)]
    public void APaymentThatArrivesAfterTheSaveWasReplacedGivesThePromisedGems(string product, int promisedGems, bool isReplacedDuringPlay)
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        HeadlessGame.EnableGameFeatures("Safe", "SpecialOffers");
        LogIn();
        _paymentStore = new();
        Restart();
        // The copy for the other device is made while the safe holds 90 gems. The safe is then set
        // to 70 before the purchase starts, so 70 is the amount promised to the player.
        CurrentGemsInSafe = GemsInSafeOfOtherDevice;
        var saveOfOtherDevice = CreateSaveAtLevel10();
        CurrentGemsInSafe = GemsInSafeOfThisDevice;
        StartPurchase(product);
        // The purchase stays pending with this reason. The real payment is reported later, after
        // the save was replaced.
        _paymentStore.ReportFailure(product, PurchaseFailureReason.NotPaidYet);
        _game.CloseAllPopups();

        ReceiveSaveOfOtherDevice();
        EndAllOffers();
        // Read after the replacement, because the new save has its own number of gems, to which
        // the promised ones must be added.
        var gems = _game.User.Gem;
        // The number of the pending purchase connects the payment with the purchase that the
        // player started earlier.
        _paymentStore.ReportPurchase(product, "transaction 1", _paymentStore.LastPendingPurchaseNumber);
        _game.RunUntil(() => _paymentStore.ConfirmedOrders.Count > 0);
        Assert.Equal(gems + promisedGems, _game.User.Gem);
        // The safe of the new save must not be emptied, because the player paid for the content of
        // the other one.
        Assert.Equal(GemsInSafeOfOtherDevice, CurrentGemsInSafe);

        void ReceiveSaveOfOtherDevice()
        {
            // The game gets the other save when it uploads its own. In one case this happens when
            // the window is minimized while the game runs, in the other during a restart.
            _modifyServerResponse = (request, response) =>
                request.Url.EndsWith("/user/save") ? CreateResponseWithSave(saveOfOtherDevice) : response;
            if (isReplacedDuringPlay)
                _game.MinimizeWindowFor(60);
            else
                Restart();
            _game.RunUntil(() => _game.User.Level == 10);
            WaitUntilIdle();
        }

        static void EndAllOffers() => SpecialOfferHandler.Current!.Schedule.Offers.SpecialOffers.ForEach(offer => offer.Active = false);
    }

    /// <summary>The login replaces the save before the purchase is uploaded.</summary>
    [Theory]
    [InlineData(GemPackProductId, GemsInPack)]
    [InlineData(GemSafeProductId, GemsInSafeOfThisDevice)]
    public void APurchaseShortlyBeforeALoginMovesToTheSaveThatTheLoginDownloads(string product, int promisedGems)
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        HeadlessGame.EnableGameFeatures("Safe");
        LogIn();
        CurrentGemsInSafe = GemsInSafeOfOtherDevice;
        var saveOfOtherDevice = CreateSaveAtLevel10();
        // The number from the save that the second device will download, so it is the base for the
        // expected sum.
        var gems = _game.User.Gem;
        _game.Dispose();

        StartOnNewDevice(deviceNumber: 2, playerLevel: 9);
        _paymentStore = new();
        HeadlessGame.EnableGameFeatures("Safe");
        Restart();
        CurrentGemsInSafe = GemsInSafeOfThisDevice;
        StartPurchase(product);
        // Must come before the purchase is reported. Otherwise the slower responses would not yet
        // apply, and the purchase could be uploaded before the login.
        LetServerSendSaveAtLogin(saveOfOtherDevice);
        _paymentStore.ReportPurchase(product, "transaction 1", _paymentStore.LastPendingPurchaseNumber);
        // Waits until the purchase is in the local save but does not wait for the store's
        // confirmation, so the login falls between the two steps.
        _game.RunUntil(() => _game.GameRoot.PlayerSave.Meta.HasPurchaseWithTransaction("transaction 1"));
        LogInAndContinueWithDownloadedSave();
        Assert.Equal(gems + promisedGems, _game.User.Gem);
        Assert.Equal(GemsInSafeOfOtherDevice, CurrentGemsInSafe);
    }

    /// <summary>The game has not confirmed Mae's purchase to the payment store yet when Ben logs in.</summary>
    [Fact]
    public void APurchaseIsNotGivenToTheNextPlayerWhoLogsIn()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        _paymentStore = new();
        Restart();
        var gems = _game.User.Gem;
        var saveOfBen = CreateSaveAtLevel10();
        LogOut();
        LetServerSendSaveAtLogin(saveOfBen);
        // Reported while nobody is logged in, but after Mae's account was linked. The purchase
        // therefore must not follow Ben, although his login is the next one.
        _paymentStore.ReportPurchase(GemPackProductId, "transaction 1");
        _game.RunUntil(() => _game.GameRoot.PlayerSave.Meta.HasPurchaseWithTransaction("transaction 1"));
        SelectAccountForLogin(IdOfPlayerBen);
        LogInAndContinueWithDownloadedSave();
        // Ben's save was copied from this number of gems. LogInAndContinueWithDownloadedSave has
        // already waited for a confirmed order, so the purchase is settled with the store even
        // though Ben gets nothing.
        Assert.Equal(gems, _game.User.Gem);
    }

    private int CurrentGemsInSafe
    {
        get => _game.User.PiggyBankEntity.PiggyBankTotalGemCount;
        set => _game.User.PiggyBankEntity.PiggyBankTotalGemCount = value;
    }

    /// <summary>
    /// Takes the way of a tap on a purchase button and waits until the store has a pending number,
    /// which tests need to report the matching payment. It requires a store that was installed by a
    /// restart.
    /// </summary>
    private void StartPurchase(string productId)
    {
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId(productId)!);
        _game.RunUntil(() => _paymentStore!.LastPendingPurchaseNumber != null);
    }

    /// <summary>All other responses take five seconds, so a purchase is not uploaded before the login.</summary>
    private void LetServerSendSaveAtLogin(string save) =>
        _modifyServerResponse = (request, response) =>
            request.Url.EndsWith("/user/social/login") ? CreateResponseWithSave(save) : response with { SimulatedDelaySeconds = 5 };

    /// <summary>
    /// Calls the login directly instead of tapping through the settings, so that no long waits let
    /// the purchase upload first. The restart then brings in the downloaded save.
    /// </summary>
    private void LogInAndContinueWithDownloadedSave()
    {
        Assert.True(_game.RunUntilCompleted(_game.GameRoot.AccountLinkController.LogInAndLinkAccount(AuthType.FACEBOOK)));
        AccountLinkController.RestartGameAfterDelay().FireAndForget();
        // The player can be null while the game restarts. Null is not equal to 10, so the wait
        // simply goes on.
        _game.RunUntil(() => CurrentGame.Player?.User.Level == 10 && _paymentStore!.ConfirmedOrders.Count > 0);
    }

    [Fact]
    public void EachPurchaseIsGivenOnceWhenThePlayerAlternatesBetweenTwoDevices()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        _paymentStore = new();
        Restart();
        var saveOfOtherDevice = ReadSaveFile();
        var gems = _game.User.Gem;
        // The player reaches one of these levels before changing the device. The save with the higher level replaces the other, but equal
        // levels keep both saves.
        int[] levels = [10, 10, 11, 12, 12, 13];
        for (var turn = 0; turn < levels.Length; turn++)
        {
            // Assigned before the change of device, because that is when the store is installed
            // for the game that starts next.
            _paymentStore = new();
            SwitchToOtherDevice(ref saveOfOtherDevice);
            _paymentStore.ReportPurchase(GemPackProductId, GetTransactionId(turn));
            _game.RunFor(5);
            _game.User.Level = levels[turn];
            // The save of this device may still lack the latest purchase on the other device.
            Assert.Equal(gems + GemsInPack * GetTransactions().Count, _game.User.Gem);
        }
        SwitchToOtherDevice(ref saveOfOtherDevice);
        // Sorting by text works for these six single-digit numbers; with more than ten turns,
        // "transaction 10" would come before "transaction 2". A purchase that was entered twice or
        // lost makes the lists differ.
        Assert.Equal(Enumerable.Range(0, levels.Length).Select(GetTransactionId), GetTransactions().Order());
        Assert.Equal(gems + levels.Length * GemsInPack, _game.User.Gem);

        static string GetTransactionId(int turn) => $"transaction {turn}";

        List<string?> GetTransactions() =>
            _game.GameRoot.PlayerSave.Meta.PurchasedItemEntities.ConvertAll(purchase => purchase.TransactionID);
    }

    /// <summary>After Mae's second login, a save with a higher level replaces the one on this device.</summary>
    /// <param name="isSaveInLoginResponse">
    /// Whether the server sends the save with the higher level in its response to the login. Otherwise it sends this save at the next
    /// start.
    /// </param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void APurchaseMovesToAnotherSaveOfTheSameAccount(bool isSaveInLoginResponse)
    {
        // The copy at level 10 is made before the purchase and thus lacks it. A final number of
        // gems + 80 can only mean that the purchase moved to it.
        var gems = StartWithPaymentStoreAndGetGemCount();
        var saveOfOtherDevice = CreateSaveAtLevel10();
        BuyGemPack();
        LogOut();
        LogInAndReceiveSave(IdOfPlayerMae, saveOfOtherDevice, isSaveInLoginResponse);
        Assert.Equal(10, _game.User.Level);
        Assert.Equal(gems + GemsInPack, _game.User.Gem);
    }

    /// <summary>
    /// The player who logs in is the one who logged out before the purchase, so it follows that
    /// account. If Ben logged in instead, it would not, as
    /// APurchaseIsNotGivenToTheNextPlayerWhoLogsIn shows.
    /// </summary>
    [Fact]
    public void APurchaseWithoutALoginMovesToTheSaveThatThePlayersNextLoginDownloads()
    {
        var gems = StartWithPaymentStoreAndGetGemCount();
        var saveOfOtherDevice = CreateSaveAtLevel10();
        LogOut();
        BuyGemPack();
        LogInAndReceiveSave(IdOfPlayerMae, saveOfOtherDevice, isSaveInLoginResponse: true);
        Assert.Equal(10, _game.User.Level);
        Assert.Equal(gems + GemsInPack, _game.User.Gem);
    }

    /// <summary>After Mae logs out, Ben logs in, and his save replaces hers.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void APurchaseDoesNotMoveToTheSaveOfAnotherAccount(bool isSaveInLoginResponse)
    {
        var gems = StartWithPaymentStoreAndGetGemCount();
        var saveOfBen = CreateSaveAtLevel10();
        BuyGemPack();
        LogOut();
        LogInAndReceiveSave(IdOfPlayerBen, saveOfBen, isSaveInLoginResponse);
        Assert.Equal(10, _game.User.Level);
        Assert.Equal(gems, _game.User.Gem);
    }

    /// <summary>
    /// The restart installs the new store. The number is read after it, so it belongs to a linked
    /// level 9 game that is ready for purchases.
    /// </summary>
    private int StartWithPaymentStoreAndGetGemCount()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        _paymentStore = new();
        Restart();
        return _game.User.Gem;
    }

    /// <summary>
    /// Returns the save from level 8, while the game and, through the last restart, the server go
    /// on to level 9. The older save therefore loses when another device starts with it.
    /// </summary>
    private string ReachLevel9AndGetOlderSaveOfOtherDevice()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 8);
        LogIn();
        Restart();
        var olderSave = ReadSaveFile();
        _game.User.Level = 9;
        Restart();
        return olderSave;
    }

    /// <summary>
    /// Unlike SwitchToOtherDevice, it neither closes the running game nor waits after the start.
    /// Nothing more is uploaded from the first device, and tests see the state directly after the
    /// start.
    /// </summary>
    private void ContinueOnOtherDevice(string saveOfOtherDevice)
    {
        PlayerDataFiles.WriteText(KeyValueStore.FileName, saveOfOtherDevice);
        // Prevents the game from overwriting the save file.
        _game.SimulateCrash();
        StartServerAndPaymentStore();
        _game.Start();
    }

    /// <summary>The tokens depend on the passwords on the server.</summary>
    private void MakeServerRejectTokensOfAllDevices()
    {
        // The names are copied to a list first, because the loop writes to the dictionary. Putting
        // text in front of each password hash makes it differ from the one behind the devices'
        // tokens, while the saves stay intact.
        foreach (var name in _serverFiles.TextsByFileName.Keys.Where(name => !name.StartsWith("save-")).ToList())
            _serverFiles.TextsByFileName[name] = _serverFiles
                .TextsByFileName[name]
                .Replace("\"password_hash\":\"", "\"password_hash\":\"another");
    }

    private void DeleteAccountOnSecondDeviceAndReturnToFirst()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        _game.Close();
        // The new device below has its own files, so both the save and the account file of the
        // first must be kept. They are read after the close, when the game has written its last
        // state.
        var (firstDevice, accountOfFirstDevice) = (ReadSaveFile(), PlayerDataFiles.ReadSecretText("account.json")!);
        _game.Dispose();
        StartOnNewDevice(deviceNumber: 2, playerLevel: 2);
        LogIn();
        DeleteAccount();

        // The account file must be back before SwitchToOtherDevice starts the game, or the game
        // would run with the second device's account.
        PlayerDataFiles.WriteSecretText("account.json", accountOfFirstDevice);
        SwitchToOtherDevice(ref firstDevice);
    }

    /// <summary>The server logs the player out, but fails to delete the save.</summary>
    private void LogInAndFailToDeleteAccount()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        // Copied before the deletion, so that the response to the logout can contain a save that
        // later progress must not lose against. The changed responses stay active until a test
        // resets them.
        var save = JsonUtils.Compress(JsonUtils.SerializeWithRetries(_game.GameRoot.PlayerSave));
        _failingRequestUrlSuffix = "/user/clear";
        _modifyServerResponse = (request, response) =>
            request.Url.EndsWith("/user/social/logout") ? CreateResponseWithSave(save) : response;
        DeleteAccount();
    }

    /// <summary>
    /// Stops with the login popup open, so a test can change the network or the server before it
    /// taps the login button.
    /// </summary>
    private void StartAndOpenLoginPopup()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 2);
        OpenSettings();
        _game.Tap("LinkButton");
        _game.RunUntilIdle();
    }

    private void LogInAndAssertThatItFails()
    {
        // Created before the tap, so that it records an error raised at any time during the login.
        var errors = new RecordedBusEvents<AnalyticsEvents.ErrorOccurred>();
        _game.Tap("FacebookLoginButton");
        // This time must also suffice for a login that gets no response, because the popup has to
        // accept input again afterwards.
        _game.RunFor(7.5f);
        AssertPlayerCanTryToLogInAgain();
        Assert.Contains(s_failedLoginError, errors);
    }

    private void AssertPlayerCanTryToLogInAgain()
    {
        Assert.Equal(nameof(LinkAccountPopup), _game.PopupName);
        Assert.True(_game.AcceptsInput);
        Assert.True(AccountLink.IsAnonymous());
    }

    /// <summary>
    /// The transaction ID is fixed, so a second call in the same test would report the same
    /// transaction again instead of a new purchase.
    /// </summary>
    private void BuyGemPack()
    {
        _paymentStore!.ReportPurchase(GemPackProductId, "transaction 1");
        _game.RunFor(5);
        // Closes the popup that thanks for the purchase.
        _game.PressKey(Key.Escape);
    }

    private void LogInAndReceiveSave(string playerId, string save, bool isSaveInLoginResponse)
    {
        SelectAccountForLogin(playerId);
        // The login comes before the response is changed if the save is to arrive at the next
        // start. In the other case the change must come first, because it applies to the login
        // itself.
        if (!isSaveInLoginResponse)
            LogIn();
        var path = isSaveInLoginResponse ? "/user/social/login" : "/user/save";
        _modifyServerResponse = (request, response) => request.Url.EndsWith(path) ? CreateResponseWithSave(save) : response;
        if (isSaveInLoginResponse)
            LogIn();
        else
            Restart();
        _game.RunFor(5);
    }

    [Fact]
    public void TwoPlayersOnOneComputerEachGetTheirOwnSave()
    {
        const int GemsWithoutAccount = 10,
            GemsWithAccount = 5;
        // The level and gems that each player should have, updated together with the game and
        // compared after each change of player.
        Dictionary<string, (int Level, int Gems)> saves = [];
        StartAndLogIn(IdOfPlayerBen, level: 5, gems: 70);
        _game.Dispose();
        StartAndLogIn(IdOfPlayerMae, level: 9, gems: 270);

        // Mae has level 9 and 270 gems and gains 10 without an account, so 280. Ben then comes
        // back with 70 and gains 5, so 75. After all four calls Ben expects 100 gems and Mae 300,
        // both at level 10.
        PlayWithoutAccountAndSwitchPlayer(IdOfPlayerMae, IdOfPlayerBen, gainedLevels: 0);
        PlayWithoutAccountAndSwitchPlayer(IdOfPlayerBen, IdOfPlayerMae, gainedLevels: 5);
        PlayWithoutAccountAndSwitchPlayer(IdOfPlayerMae, IdOfPlayerBen, gainedLevels: 1);
        PlayWithoutAccountAndSwitchPlayer(IdOfPlayerBen, IdOfPlayerMae, gainedLevels: 0);
        LogOut();
        _game.Dispose();

        // Ben got his last gems while logged out, so they were not uploaded.
        AssertNewDeviceGetsSave(IdOfPlayerBen, missingGems: GemsWithoutAccount);
        _game.Dispose();
        AssertNewDeviceGetsSave(IdOfPlayerMae, missingGems: 0);

        void StartAndLogIn(string player, int level, int gems)
        {
            saves[player] = (level, gems);
            // The level doubles as the device number, 5 for Ben and 9 for Mae, which gives the
            // devices different seeds.
            StartOnNewDevice(deviceNumber: level, level);
            _game.User.Gem = gems;
            SelectAccountForLogin(player);
            LogIn();
        }

        void PlayWithoutAccountAndSwitchPlayer(string player, string nextPlayer, int gainedLevels)
        {
            LogOut();
            // The assignments change the game and at the same time yield the new values for the
            // expected state.
            saves[player] = (_game.User.Level += gainedLevels, _game.User.Gem += GemsWithoutAccount);
            _game.SkipIntroductionPopups();
            SelectAccountForLogin(nextPlayer);
            // The server links the next player, but the game does not learn of it. It must go on
            // with the current player's save until a complete login succeeds after the restart.
            RunWithLostResponse("/user/social/login", LogIn);
            AssertGameHasSaveOf(player);
            Restart();
            LogIn();
            AssertGameHasSaveOf(nextPlayer);
            saves[nextPlayer] = (saves[nextPlayer].Level, _game.User.Gem += GemsWithAccount);
        }

        void AssertGameHasSaveOf(string player, int missingGems = 0)
        {
            Assert.Equal(saves[player].Level, _game.User.Level);
            Assert.Equal(saves[player].Gems - missingGems, _game.User.Gem);
        }

        void AssertNewDeviceGetsSave(string player, int missingGems)
        {
            // The gems make these numbers differ from 5 and 9 and from each other: 120 for Ben and
            // 320 for Mae.
            StartOnNewDevice(deviceNumber: 20 + saves[player].Gems, playerLevel: 2);
            SelectAccountForLogin(player);
            LogIn();
            AssertGameHasSaveOf(player, missingGems);
        }
    }

    [Fact]
    public void BothPlayersOfAComputerGetTheirOwnSavesAfterAnAccountDeletion()
    {
        // The server now has Mae's save at level 5 and Ben's at level 9, and Ben is logged in.
        // After the deletion Ben's save exists on this computer only, so his later login has to
        // upload it from here.
        LogInMaeAndSwitchToBen();
        DeleteAccount();
        Restart();
        AssertServerHasOnlySaveOfPlayerMae();
        AssertBothPlayersGetTheirOwnSaves(isBensSaveOnServer: false);
    }

    [Fact]
    public void BothPlayersOfAComputerGetTheirOwnSavesAfterALogoutAndAnAccountDeletion()
    {
        LogInMaeAndSwitchToBen();
        LogOut();
        DeleteAccount();
        Restart();
        AssertServerHasOnlySaveOfPlayerMae();
        AssertBothPlayersGetTheirOwnSaves(isBensSaveOnServer: false);
    }

    [Fact]
    public void DeletingAnAccountTwiceKeepsTheSaveOfThePreviousPlayer()
    {
        LogInMaeAndSwitchToBen();
        DeleteAccount();
        Restart();
        // Ben's account no longer exists, and Mae's must not be deleted instead.
        DeleteAccount();
        Restart();
        AssertServerHasOnlySaveOfPlayerMae();
        AssertBothPlayersGetTheirOwnSaves(isBensSaveOnServer: false);
    }

    [Fact]
    public void BothPlayersGetTheirOwnSavesAfterTheCurrentPlayersSaveIsDeletedOnAnotherDevice()
    {
        LogInMaeAndSwitchToBen();
        DeleteSharedSaveOnAnotherDevice(levelInSave: LevelOfPlayerBen);
        Restart();
        AssertServerHasOnlySaveOfPlayerMae();
        AssertBothPlayersGetTheirOwnSaves(isBensSaveOnServer: false);
    }

    [Fact]
    public void BothPlayersGetTheirOwnSavesAfterThePreviousPlayersSaveIsDeletedOnAnotherDevice()
    {
        // This time the save of the player who is not logged in disappears. Ben's must stay on the
        // server, and Mae's has to come back from this computer when she logs in.
        LogInMaeAndSwitchToBen();
        DeleteSharedSaveOnAnotherDevice(levelInSave: LevelOfPlayerMae);
        Restart();
        Assert.Equal(LevelOfPlayerBen, PlayerLevelInSharedSave);
        AssertBothPlayersGetTheirOwnSaves(isBensSaveOnServer: true);
    }

    /// <summary>A login restarts the game in the same window.</summary>
    [Theory]
    [InlineData(IdOfPlayerBen, false)]
    [InlineData(IdOfPlayerMae, true)]
    public void OnlyAnotherPlayerSeesThePopupsOfTheSessionAgain(string nextPlayer, bool areSeenAgain)
    {
        LogInMaeAndSwitchToBen();
        // The first mark in a session returns true. Later, the same call tells whether the mark
        // survived the login: false for the same player, true for another.
        Assert.True(PopupManager.AutoPopupRules.TryMarkPopupSeen(typeof(StarterPackPopup)));

        LogOut();
        LogInAs(nextPlayer);

        Assert.Equal(nextPlayer == IdOfPlayerBen ? LevelOfPlayerBen : LevelOfPlayerMae, _game.User.Level);
        Assert.Equal(areSeenAgain, PopupManager.AutoPopupRules.TryMarkPopupSeen(typeof(StarterPackPopup)));
    }

    /// <summary>
    /// Ben's first login on another device puts his level 9 save on the server. On the second
    /// device Mae uploads hers and logs out, and Ben's is downloaded. The tests thus start with Ben
    /// as the current player and Mae as the previous one.
    /// </summary>
    private void LogInMaeAndSwitchToBen()
    {
        StartOnNewDevice(deviceNumber: 1, LevelOfPlayerBen);
        LogInAs(IdOfPlayerBen);
        _game.Dispose();
        StartOnNewDevice(deviceNumber: 2, LevelOfPlayerMae);
        LogInAs(IdOfPlayerMae);
        LogInAs(IdOfPlayerBen);
    }

    /// <summary>
    /// Removes the save file and leaves the account files alone. Single requires that exactly one
    /// shared save has this level.
    /// </summary>
    private void DeleteSharedSaveOnAnotherDevice(int levelInSave) =>
        _serverFiles.TextsByFileName.Remove(PlayerLevelsBySharedSaveFile.Single(save => save.Value == levelInSave).Key);

    private void AssertServerHasOnlySaveOfPlayerMae() => Assert.Equal(LevelOfPlayerMae, PlayerLevelInSharedSave);

    /// <summary>Each login uploads the player's save again if the server has lost it.</summary>
    private void AssertBothPlayersGetTheirOwnSaves(bool isBensSaveOnServer)
    {
        LogInAs(IdOfPlayerMae);
        Restart();
        Assert.Equal(LevelOfPlayerMae, _game.User.Level);
        // While Ben's save is missing, the server should list level 5 alone after Mae's login. His
        // own login must then bring the list to 5 and 9.
        int[] levelsOfSharedSaves = isBensSaveOnServer ? [LevelOfPlayerMae, LevelOfPlayerBen] : [LevelOfPlayerMae];
        Assert.Equal(levelsOfSharedSaves, PlayerLevelsBySharedSaveFile.Values.Order());

        LogInAs(IdOfPlayerBen);
        Restart();
        Assert.Equal(LevelOfPlayerBen, _game.User.Level);
        Assert.Equal([LevelOfPlayerMae, LevelOfPlayerBen], PlayerLevelsBySharedSaveFile.Values.Order());

        // Older versions did not store whose save remained on the device after an account was deleted.
        LogOut();
        (AccountLink.DeletedAuthType, AccountLink.DeletedUserID, AccountLink.LastUserID) = (AuthType.NONE, null, null);
        // With those fields cleared, the game must still see that the save on the device is Ben's,
        // or Mae would continue at level 9 instead of 5.
        LogInAs(IdOfPlayerMae);
        Assert.Equal(LevelOfPlayerMae, _game.User.Level);
    }

    /// <summary>The save file contains the ID of its account.</summary>
    [Fact]
    public void EachPlayerGetsTheirOwnSaveAfterACrashDuringALogin()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogInAs(IdOfPlayerBen);
        _game.Dispose();
        StartOnNewDevice(deviceNumber: 2, playerLevel: 5);
        LogInAs(IdOfPlayerMae);
        LogOut();

        SelectAccountForLogin(IdOfPlayerBen);
        // Runs the login alone, without the restart that LogInAndContinueWithDownloadedSave adds,
        // so that a crash can be placed between the two.
        Assert.True(_game.RunUntilCompleted(_game.GameRoot.AccountLinkController.LogInAndLinkAccount(AuthType.FACEBOOK)));
        // The crash happens before Ben's save replaces Mae's in the file.
        PlayerDataFiles.WriteText(KeyValueStore.FileName, PlayerDataFiles.ReadText(KeyValueStore.PreviousFileName)!);
        _game.SimulateCrash();
        StartServerAndPaymentStore();
        _game.Start();

        LogInAs(IdOfPlayerBen);
        Assert.Equal(9, _game.User.Level);
        LogInAs(IdOfPlayerMae);
        Assert.Equal(5, _game.User.Level);
    }

    /// <summary>
    /// The server has linked the second device, but the game there does not know it, so it ignores the save of the first device.
    /// </summary>
    [Fact]
    public void AGameKeepsItsSaveAndItsPurchasesIfTheResponseToItsLoginWasLost()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        var laterSaveOfFirstDevice = CreateSaveAtLevel10();
        _game.Dispose();

        StartOnNewDevice(deviceNumber: 2, playerLevel: 9);
        _paymentStore = new();
        Restart();
        RunWithLostResponse("/user/social/login", LogIn);
        var gems = _game.User.Gem;
        _paymentStore.ReportPurchase(GemPackProductId, "transaction 1");
        _game.RunFor(8);
        // The other device's level 10 would normally beat this one's 9. The assertions after the
        // restart show that the unlinked game ignores it and keeps its purchase.
        UploadSaveFromFirstDevice();
        Restart();
        Assert.True(AccountLink.IsAnonymous());
        Assert.Equal(9, _game.User.Level);
        Assert.Equal(gems + GemsInPack, _game.User.Gem);

        void UploadSaveFromFirstDevice()
        {
            var file = _serverFiles.TextsByFileName.Keys.First(file => file.StartsWith("save-"));
            // Writes the file directly, as the server would after an upload. The level is stored
            // next to the save and must be set to 10 as well, because it is read separately from
            // the save's text.
            _serverFiles.TextsByFileName[file] = JsonUtils.SerializeWithRetries(
                new LocalServerSave { board = laterSaveOfFirstDevice, level = 10 }
            );
        }
    }

    /// <summary>
    /// The server has processed the logout, but the game must act as if it had not happened. Level
    /// 12 in the shared save proves that uploads still work.
    /// </summary>
    [Fact]
    public void ThePlayerStaysLoggedInIfTheResponseToALogoutIsLost()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        RunWithLostResponse("/user/social/logout", LogOut);
        _game.User.Level = PlayerLevelAfterLogin;
        Restart();
        Assert.False(AccountLink.IsAnonymous());
        Assert.Equal(PlayerLevelAfterLogin, PlayerLevelInSharedSave);
    }

    [Fact]
    public void APopupOffersANewLoginWhenTheServerHasLostTheAccountLink()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        RemoveAllFilesExceptSavesFromServer();
        _game.User.Level = PlayerLevelAfterLogin;
        // This start tries to upload level 12, but the server no longer knows the account. The
        // shared save must therefore stay at 9 until the new login links the account and raises it
        // to 12.
        Restart();
        _game.Tap("HomeButton");
        WaitUntilIdle();
        Assert.True(AccountLink.IsAnonymous());
        Assert.Equal(9, PlayerLevelInSharedSave);
        Assert.Equal(Localizer.GetText("key_link_lost_desc"), PopupManager.FindActivePopup<LinkAccountPopup>()?.DescriptionText.Text);
        _game.Tap("FacebookLoginButton");
        WaitUntilIdle();
        Assert.False(AccountLink.IsAnonymous());
        Assert.Equal(PlayerLevelAfterLogin, PlayerLevelInSharedSave);

        void RemoveAllFilesExceptSavesFromServer()
        {
            // The names are copied to a list first, because the loop removes entries from the
            // dictionary.
            foreach (var file in _serverFiles.TextsByFileName.Keys.Where(file => !file.StartsWith("save-")).ToList())
                _serverFiles.TextsByFileName.Remove(file);
        }
    }

    [Fact]
    public void ThePlayerStaysLoggedInWhenTheGameRunsWithoutAServerForAWhile()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        AppSettings.SettingOverridesByName["BackendAddressDev"] = "";
        Restart();
        // This progress cannot be uploaded yet, so the shared save still has level 9 after the
        // next restart. Once the address is set again, one more restart must deliver the 12.
        _game.User.Level = PlayerLevelAfterLogin;
        Restart();
        Assert.False(AccountLink.IsAnonymous());
        Assert.Equal(9, PlayerLevelInSharedSave);

        AppSettings.SettingOverridesByName["BackendAddressDev"] = BackendUrl;
        Restart();
        Assert.False(AccountLink.IsAnonymous());
        Assert.Equal(PlayerLevelAfterLogin, PlayerLevelInSharedSave);
    }

    /// <summary>Without the logout, a popup would offer a new login.</summary>
    [Fact]
    public void NoPopupOffersANewLoginIfThePlayerLogsOutAfterTheAccountLinkWasLost()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        OpenSettings();
        // The settings are opened first, so that the logout button is within reach before the game
        // learns that the link is lost.
        LoseAccountLink();
        _game.Tap("LogoutButton");
        AssertNoPopupOffersNewLogin();
    }

    [Fact]
    public void NoPopupOffersANewLoginIfThePlayerDeletesTheAccountAfterItsLinkWasLost()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        OpenSettings();
        PopupManager.Open<DeleteAccountPopup>();
        LoseAccountLink();
        _game.Tap("DeleteMyAccountButton");
        AssertNoPopupOffersNewLogin();
    }

    private void LoseAccountLink()
    {
        _game.RunUntilIdle();
        // Answers uploads with a success that carries the flag for a lost link. Only this response
        // is made up: the server's files stay as they are, and its normal responses return at the
        // end.
        _modifyServerResponse = (request, response) =>
            request.Url.EndsWith("/user/save")
                ? new(200, JsonUtils.SerializeWithRetries(new BackendApiModels.SaveUploadResponse { is_link_lost = true }))
                : response;
        _game.GameRoot.CloudSaves.StartSaveUpload(_game.GameRoot.PlayerSave);
        _game.RunFor(1);
        // Confirms that the message is pending. Without this check, the callers could find no
        // popup simply because the link was never lost.
        Assert.True(_game.GameRoot.AccountLinkController.ShouldShowLostAccountLinkMessage);
        _modifyServerResponse = (_, response) => response;
    }

    private void AssertNoPopupOffersNewLogin()
    {
        WaitUntilIdle();
        // Follows the steps after which APopupOffersANewLoginWhenTheServerHasLostTheAccountLink
        // does find the popup, so its absence here is due to the logout or deletion.
        Restart();
        _game.Tap("HomeButton");
        WaitUntilIdle();
        Assert.True(AccountLink.IsAnonymous());
        Assert.Equal("none", _game.PopupName);
    }

    /// <summary>The save of the other device is being downloaded when the player logs out.</summary>
    [Theory]
    // The restart after a logout takes 2.5 seconds.
    [InlineData(3)]
    [InlineData(6)]
    public void ASaveThatArrivesAfterTheLogoutIsIgnored(float secondsUntilSaveArrives)
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        var saveOfOtherDevice = CreateSaveAtLevel10();
        OpenSettings();
        _modifyServerResponse = (request, response) =>
            request.Url.EndsWith("/user/save")
                ? CreateResponseWithSave(saveOfOtherDevice) with
                {
                    SimulatedDelaySeconds = secondsUntilSaveArrives,
                }
                : response;
        // The server responds to this upload with the save of the other device.
        _game.GameRoot.CloudSaves.StartSaveUpload(_game.GameRoot.PlayerSave);
        // A short run sends the upload, whose late response is now fixed. Normal responses are
        // then restored, so that the logout itself is not delayed.
        _game.RunFor(0.1f);
        _modifyServerResponse = (_, response) => response;
        _game.Tap("LogoutButton");
        // Covers the later case too, in which the save arrives about six seconds after the tap.
        _game.RunFor(10);
        Assert.True(AccountLink.IsAnonymous());
        Assert.Equal(9, _game.User.Level);
    }

    [Fact]
    public void ADownloadedSaveHasFullSpawnersAndTheLowestEnergyPriceAfterTwoDays()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        const int TwoDaysInSeconds = 2 * 24 * 3600;
        const int NearlyEmpty = 1;
        FirstSpawnerOnBoard.CurrentCapacity = NearlyEmpty;
        const int LowestPriceIndex = 0;
        // Three steps above the lowest price, so the test can tell whether the price went down
        // again.
        _game.User.CurrentEnergyPriceIndex = LowestPriceIndex + 3;
        LogIn();
        _game.Dispose();

        StartOnNewDevice(deviceNumber: 2, playerLevel: 2);
        // The clock moves before the login, so the save is two days old when this device downloads
        // it. The nearly empty spawner must then have refilled.
        _game.ShiftClock(TwoDaysInSeconds);
        LogIn();
        Assert.Equal(9, _game.User.Level);
        Assert.Equal(LowestPriceIndex, _game.User.CurrentEnergyPriceIndex);
        const int MinFullCapacity = 20;
        Assert.InRange(FirstSpawnerOnBoard.CurrentCapacity, MinFullCapacity, 100);
    }

    [Fact]
    public void DeletingALinkedAccountRemovesTheSharedSaveButKeepsTheOneOnTheDevice()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        // Makes sure that there is something to delete, because the later check for an empty
        // server would also pass if nothing had been uploaded.
        Assert.Contains(_serverFiles.TextsByFileName.Keys, name => name.StartsWith("save-"));
        DeleteAccount();
        // All files are checked, not just the saves, so the deletion has to remove the account's
        // data as well.
        Assert.Empty(_serverFiles.TextsByFileName);
        AssertGameContinuesWithoutAccount();

        void AssertGameContinuesWithoutAccount()
        {
            Assert.Equal(9, _game.User.Level);
            Assert.Equal("none", _game.PopupName);
            Assert.True(AccountLink.IsAnonymous());
        }
    }

    /// <summary>The server lists the same mail once for each device.</summary>
    [Fact]
    public void MailToAllPlayersIsAddedOnlyOnceToASharedSave()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        var gems = _game.User.Gem;
        ClaimAllMail();
        Restart();
        Assert.Equal(gems + GemsInMail, _game.User.Gem);
        _game.Dispose();

        StartOnNewDevice(deviceNumber: 2, playerLevel: 2);
        LogIn();
        Assert.Equal(9, _game.User.Level);
        // This device has not claimed the mail itself, so the zero must come from the downloaded
        // save. Claiming again after a restart must not add gems either.
        Assert.Equal(0, InboxService.GetMailCount());
        Restart();
        ClaimAllMail();
        Assert.Equal(gems + GemsInMail, _game.User.Gem);
    }

    [Fact]
    public void EachPlayerOnOneComputerGetsMailToAllPlayersOnce()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogInAs(IdOfPlayerBen);
        _game.Dispose();
        StartOnNewDevice(deviceNumber: 2, playerLevel: 5);
        // Now only the players' saves show which mail was already claimed.
        LetServerListClaimedMailAgain();

        // Each player's first visit yields 5 gems and the second none, although the server keeps
        // listing the mail as unclaimed.
        Assert.Equal(GemsInMail, ClaimMailAs(IdOfPlayerMae));
        Assert.Equal(GemsInMail, ClaimMailAs(IdOfPlayerBen));
        Assert.Equal(0, ClaimMailAs(IdOfPlayerMae));
        Assert.Equal(0, ClaimMailAs(IdOfPlayerBen));

        void LetServerListClaimedMailAgain() =>
            _modifyServerResponse = (_, response) =>
                response with
                {
                    Text = response
                        .Text.Replace("\"is_active\":false", "\"is_active\":true")
                        .Replace("\"has_coupons\":false", "\"has_coupons\":true"),
                };

        // Returns the number of gems in the mail.
        int ClaimMailAs(string player)
        {
            LogInAs(player);
            // Read after the login, because the login changes the save and with it the number of
            // gems.
            var gems = _game.User.Gem;
            ClaimAllMail();
            return _game.User.Gem - gems;
        }
    }

    [Fact]
    public void MailThatWasClaimedInAReplacedSaveCanBeClaimedAgain()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        var gems = _game.User.Gem;
        _game.Dispose();

        StartOnNewDevice(deviceNumber: 2, playerLevel: 5);
        ClaimAllMail();
        Assert.Equal(gems + GemsInMail, _game.User.Gem);
        LogIn();
        Assert.Equal(9, _game.User.Level);
        // The claimed gems belonged to the replaced level 5 save and are gone with it, so the mail
        // has to be offered once more.
        Assert.Equal(gems, _game.User.Gem);
        Assert.Equal(1, InboxService.GetMailCount());
        ClaimAllMail();
        Assert.Equal(gems + GemsInMail, _game.User.Gem);
    }

    [Fact]
    public void MailIsGivenOnceWhenThePlayerAlternatesBetweenTwoDevices()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        Restart();
        var saveOfOtherDevice = ReadSaveFile();
        var gemsBeforeMail = _game.User.Gem;
        ClaimAllMail();
        // For levels 10, 11 and 12, the other device reaches the level first and its save then
        // replaces this one.
        for (var level = 10; level < 13; level++)
        {
            Assert.Equal(gemsBeforeMail + GemsInMail, _game.User.Gem);
            SwitchToOtherDevice(ref saveOfOtherDevice);
            _game.User.Level = level;
            Restart();
            SwitchToOtherDevice(ref saveOfOtherDevice);
            Assert.Equal(level, _game.User.Level);
            // Claims the mail again if the replacing save did not have it yet. In either case the
            // player must end up with exactly 5 gems more than before, not with 5 per round.
            ClaimAllMail();
        }
        Assert.Equal(gemsBeforeMail + GemsInMail, _game.User.Gem);
        Assert.Equal(0, InboxService.GetMailCount());
    }

    [Fact]
    public void DeletingTheAccountAfterALogoutRemovesTheSharedSave()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        LogOut();
        DeleteAccount();
        Assert.Empty(_serverFiles.TextsByFileName);
    }

    [Fact]
    public void DeletingTheAccountRemovesTheSharedSaveEvenAfterALogoutInAnOlderGameVersion()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        LogOut();
        // Older versions did not save which account was linked before the logout.
        (AccountLink.DeletedAuthType, AccountLink.DeletedUserID) = (AuthType.NONE, null);
        // This also writes the changed account link to its file.
        _game.GameRoot.AccountLinkController.ClearPendingLostAccountLinkMessage();
        // Loads the changed account link from its file, so the deletion works with what an update
        // of the game would find.
        Restart();
        DeleteAccount();
        Assert.Empty(_serverFiles.TextsByFileName);
    }

    /// <summary>
    /// The server has linked the account and has its files, but the game still considers itself
    /// anonymous. The deletion must reach the account all the same.
    /// </summary>
    [Fact]
    public void DeletingTheAccountRemovesTheSharedSaveEvenIfTheLoginResponseWasLost()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        RunWithLostResponse("/user/social/login", LogIn);
        DeleteAccount();
        Assert.Empty(_serverFiles.TextsByFileName);
    }

    /// <summary>After the logout, the game still knows Mae's account.</summary>
    [Fact]
    public void DeletingTheAccountRemovesTheSharedSaveEvenIfALoginToAnotherAccountFailed()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        LogOut();
        SelectAccountForLogin(IdOfPlayerBen);
        // The server never sees this login, so no files are created for Ben and an empty server at
        // the end means that Mae's were removed.
        _failingRequestUrlSuffix = "/user/social/login";
        LogIn();
        Assert.True(AccountLink.IsAnonymous());
        DeleteAccount();
        Assert.Empty(_serverFiles.TextsByFileName);
    }

    [Fact]
    public void DeletingTheAccountRemovesOnlyTheSaveOfTheMostRecentAccount()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        var saveFileOfMae = PlayerLevelsBySharedSaveFile.Single().Key;
        LogOut();
        SelectAccountForLogin(IdOfPlayerBen);
        LogIn();
        Assert.False(AccountLink.IsAnonymous());
        DeleteAccount();
        // Compares the names of all remaining files, so nothing of Ben's account may be left and
        // Mae's save must still be there.
        Assert.Equal([saveFileOfMae], _serverFiles.TextsByFileName.Keys);
    }

    /// <summary>Without the response to Ben's login, the game only knows Mae's account.</summary>
    [Fact]
    public void AfterALostLoginResponseDeletingTheAccountRemovesTheSaveOfThePreviousAccount()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        var saveFileOfMae = PlayerLevelsBySharedSaveFile.Single().Key;
        LogOut();
        SelectAccountForLogin(IdOfPlayerBen);
        RunWithLostResponse("/user/social/login", LogIn);
        Assert.True(AccountLink.IsAnonymous());
        DeleteAccount();
        // Single also checks that exactly one file is left. As it is not Mae's, it must be the one
        // that Ben's unanswered login created.
        var remainingFile = Assert.Single(_serverFiles.TextsByFileName).Key;
        Assert.NotEqual(saveFileOfMae, remainingFile);
    }

    /// <summary>The response to Mae's login on a second device is lost, so that device never uploads the shared save.</summary>
    [Fact]
    public void DeletingTheAccountKeepsASharedSaveThatOnlyAnotherDeviceHasUploaded()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 9);
        LogIn();
        _game.Dispose();
        StartOnNewDevice(deviceNumber: 2, playerLevel: 5);
        RunWithLostResponse("/user/social/login", LogIn);
        Restart();
        DeleteAccount();
        Assert.Equal(9, PlayerLevelInSharedSave);
    }

    [Fact]
    public void AnotherDeviceDoesNotRestoreADeletedAccount()
    {
        DeleteAccountOnSecondDeviceAndReturnToFirst();
        Assert.Equal(9, _game.User.Level);
        // The first device still has its old account file, so it must notice the lost link instead
        // of uploading its save and thereby creating the shared save again.
        Assert.True(_game.GameRoot.AccountLinkController.ShouldShowLostAccountLinkMessage);
        Assert.DoesNotContain(_serverFiles.TextsByFileName.Keys, name => name.StartsWith("save-"));
    }

    [Fact]
    public void APlayerCanLogInAgainAfterTheAccountWasDeletedOnAnotherDevice()
    {
        DeleteAccountOnSecondDeviceAndReturnToFirst();
        LogIn();
        Assert.False(AccountLink.IsAnonymous());
        Assert.Equal(9, PlayerLevelInSharedSave);
    }

    [Fact]
    public void AFailedAccountDeletionKeepsTheSharedSaveButLogsThePlayerOut()
    {
        LogInAndFailToDeleteAccount();
        Assert.Equal("none", _game.PopupName);
        Assert.True(AccountLink.IsAnonymous());
        Assert.Contains(_serverFiles.TextsByFileName.Keys, name => name.StartsWith("save-"));
    }

    [Fact]
    public void ProgressAfterAFailedAccountDeletionIsKept()
    {
        const int UnusualGemCount = 777;
        LogInAndFailToDeleteAccount();
        _game.User.Gem = UnusualGemCount;
        // Asks for a save and gives the game a second to write it. The response to the logout
        // contained an older copy, which must not replace this progress at the restart.
        EventRaiser.RequestPlayerDataSave();
        _game.RunFor(1);
        Restart();
        Assert.Equal(9, _game.User.Level);
        Assert.Equal(UnusualGemCount, _game.User.Gem);
    }

    [Fact]
    public void AFailedAccountDeletionCanBeRepeatedAfterARestart()
    {
        LogInAndFailToDeleteAccount();
        // The game must remember across the restart which account is still to be deleted, because
        // the player is already logged out.
        Restart();
        LetServerWorkAgain();
        DeleteAccount();
        Assert.Empty(_serverFiles.TextsByFileName);

        void LetServerWorkAgain() => (_failingRequestUrlSuffix, _modifyServerResponse) = (null, (_, response) => response);
    }

    [Fact]
    public void TheSettingsOfferALoginButNoLogoutToAPlayerWithoutAnAccount()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 2);
        OpenSettings();
        var row = Node.Root.GetComponentInChildren<SettingsAccountRow>()!;
        Assert.True(row.LinkAccountButton.Active);
        Assert.False(row.LogoutPanel.Active);
    }

    [Fact]
    public void ALoginWithoutInternetShowsAWarningInsteadOfReportingAnError()
    {
        StartAndOpenLoginPopup();
        Device.IsOnline = false;
        var errors = new RecordedBusEvents<AnalyticsEvents.ErrorOccurred>();
        _game.Tap("FacebookLoginButton");
        // The warning is checked soon after the tap. The seven seconds that follow bring the total
        // to the 7.5 of LogInAndAssertThatItFails, so a late error report would be noticed.
        _game.RunFor(0.5f);
        var warning = Assert.Single(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true));
        Assert.Equal(LocalizedTexts.Get("key_no_internet"), warning.Node.GetComponentInChildren<Label>()!.Text);
        _game.RunFor(7);
        AssertPlayerCanTryToLogInAgain();
        Assert.DoesNotContain(s_failedLoginError, errors);
    }

    [Fact]
    public void ALoginThatTheServerRejectsIsReportedAndLinksNoAccount()
    {
        StartAndOpenLoginPopup();
        // An answer with an error status, in contrast to the next test, where no answer comes at
        // all. Both must lead to the same report and an unlinked account.
        _modifyServerResponse = (_, _) => new(500, "");
        LogInAndAssertThatItFails();
    }

    [Fact]
    public void ALoginWithoutAResponseIsReportedAndLinksNoAccount()
    {
        StartAndOpenLoginPopup();
        _modifyServerResponse = (_, _) => null;
        LogInAndAssertThatItFails();
    }

    /// <summary>The player has closed the login page, so the game never gets a result.</summary>
    [Fact]
    public void ThePlayerCanCancelALoginThatNeverEnds()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 2);
        var loginThatNeverEnds = new TaskCompletionSource<PlatformUser?>();
        // Replaces the login only after the game has started. The task is never completed, so
        // nothing but the player can end the wait.
        PlatformServices.Current.LoginFunction = _ => loginThatNeverEnds.Task;
        OpenSettings();
        _game.Tap("LinkButton");
        _game.RunUntilIdle();
        _game.Tap("FacebookLoginButton");
        _game.RunFor(SecondsUntilLoginCanBeCanceled);
        // The wait blocks input to the rest of the game, and canceling must release it again.
        Assert.False(_game.AcceptsInput);
        _game.Tap("CircularLoadingPopup/CancelButton");
        WaitUntilIdle();
        Assert.Equal(nameof(LinkAccountPopup), _game.PopupName);
        Assert.True(_game.AcceptsInput);
    }

    [Fact]
    public void TheResultOfTheLoginPageIsIgnoredAfterThePlayerHasCanceledTheLogin()
    {
        StartOnNewDevice(deviceNumber: 1, playerLevel: 2);
        var loginPage = new TaskCompletionSource<string>();
        var result = BackendRequestRunner.WaitForPlayerOnWebPageAndKeepSpinner<string>(loginPage.Task!);
        _game.RunFor(SecondsUntilLoginCanBeCanceled);
        _game.PressKey(Key.Escape);
        _game.RunFor(0.1f);
        // The result comes after the player has canceled, so the waiting call must return null
        // instead of this ID.
        loginPage.SetResult(IdOfPlayerMae);
        Assert.Null(_game.RunUntilCompleted(result));
    }

    /// <summary>The device number is the random seed.</summary>
    private void StartOnNewDevice(int deviceNumber, int playerLevel)
    {
        _game = new HeadlessGame(seed: deviceNumber, isDeveloper: true);
        // Settings, the local server and the journal must be in place before the first start. Mae
        // is selected here for each new device, so a test that wants Ben must select him
        // afterwards.
        HeadlessGame.SetPaymentStoreEnabled(false);
        HeadlessGame.EnableGameFeatures("Inbox", "Leaderboard");
        AppSettings.SettingOverridesByName["BackendAddressDev"] = BackendUrl;
        SelectAccountForLogin(IdOfPlayerMae);
        StartServerAndPaymentStore();
        _game.StartAnalyticsReportJournal();
        _game.Start();
        _game.User.Level = playerLevel;
        _game.SkipIntroductionPopups();
        // Writes the level to the save file and leaves the game idle, so that tests begin with a
        // game that was closed normally once.
        Restart();
    }

    /// <summary>
    /// Contains just the reports since the previous call, so a second call in one test would not
    /// repeat the earlier ones.
    /// </summary>
    private IEnumerable<string> GetNewLoginReports() =>
        _game
            .AnalyticsReportJournal!.GetReportsSinceLastCall("social_login_status")
            .Select(report => $"is_delete={report["is_delete"]} is_login={report["is_login"]} {report["user_id"]}");

    /// <summary>
    /// The close writes the save and, with a linked account, uploads it, which many tests rely on.
    /// The server and store are set up again before the start, because the game contacts them from
    /// then on.
    /// </summary>
    private void Restart()
    {
        _game.Close();
        StartServerAndPaymentStore();
        _game.Start();
        WaitUntilIdle();
    }

    /// <summary>
    /// Must run before each start of the game. Without a test store it leaves the payment setup
    /// alone. The new server object takes over the files, so nothing that an earlier one knew
    /// beyond them survives.
    /// </summary>
    private void StartServerAndPaymentStore()
    {
        if (_paymentStore != null)
            PlatformServices.Current.PaymentStoreFactory = () => _paymentStore;
        var server = _serverFiles.CreateServer();
        // A refused URL is answered before the server is called. Otherwise the server processes
        // the request first, with the base address cut off, and _modifyServerResponse then gets
        // the full URL, which is why tests compare the end of it.
        Http.AddLocalServer(BackendUrl, request =>
            _failingRequestUrlSuffix != null && request.Url.EndsWith(_failingRequestUrlSuffix)
                ? new(500)
                : _modifyServerResponse(request, server.RespondToRequest(request with { Url = request.Url[BackendUrl.Length..] }))
        );
    }

    /// <summary>
    /// Imitates the server's answer when it has a better save than the one on the device: a
    /// successful response that carries the other save.
    /// </summary>
    private static HttpResponse CreateResponseWithSave(string saveJson) =>
        new(200, JsonUtils.SerializeWithRetries(new BackendApiModels.SaveUploadResponse { new_board_data = saveJson }));

    /// <summary>Returns a copy of the current save with level 10.</summary>
    private string CreateSaveAtLevel10()
    {
        var level = _game.User.Level;
        _game.User.Level = 10;
        var copy = JsonUtils.Compress(JsonUtils.SerializeWithRetries(_game.GameRoot.PlayerSave));
        // The level is restored before the game runs on, so the game itself never plays at level
        // 10 because of the copy.
        _game.User.Level = level;
        return copy;
    }

    /// <summary>
    /// Does not check whether the login succeeds, so it also serves tests in which the response is
    /// lost or refused. The final wait covers the restart that follows a successful login.
    /// </summary>
    private void LogIn()
    {
        OpenSettings();
        _game.Tap("LinkButton");
        _game.RunUntilIdle();
        _game.Tap("FacebookLoginButton");
        WaitUntilIdle();
    }

    /// <summary>
    /// The choice applies to the next login and stays until it is changed; it does not affect an
    /// account that is already linked.
    /// </summary>
    private static void SelectAccountForLogin(string playerId) =>
        AppSettings.SettingOverridesByName[AccountLinkController.DeveloperLoginIdSettingName] = playerId;

    private void LogInAs(string playerId)
    {
        // The settings offer a login only to a player without an account, so a linked one has to
        // log out first.
        if (!AccountLink.IsAnonymous())
            LogOut();
        SelectAccountForLogin(playerId);
        LogIn();
    }

    private void LogOut()
    {
        OpenSettings();
        _game.Tap("LogoutButton");
        WaitUntilIdle();
    }

    /// <summary>The server processes the request, but its response is lost.</summary>
    private void RunWithLostResponse(string urlPath, Action action)
    {
        _modifyServerResponse = (request, response) => request.Url.EndsWith(urlPath) ? null : response;
        action();
        // Lets the attempts of the game run out while the response is still missing. Restoring the
        // normal responses earlier could let a repeated request succeed. Any change that a test
        // had made to the responses before is discarded here.
        _game.RunFor(8);
        _modifyServerResponse = (_, response) => response;
    }

    private void ClaimAllMail()
    {
        // Waits until the mail has been fetched. The list is copied because claiming a mail
        // changes it, and with no mail the loop does nothing.
        WaitUntilIdle();
        foreach (var mail in InboxService.GetMails().ToList())
            _game.RunUntilCompleted(InboxService.ClaimCouponReward(mail.Coupon));
    }

    private static string ReadSaveFile() => PlayerDataFiles.ReadText(KeyValueStore.FileName)!;

    /// <summary>
    /// With save A in the file and B in the argument, B ends up in the file and A in the argument.
    /// The close must come first, because it writes and uploads A. Other files such as the account
    /// file stay, so both devices share one login.
    /// </summary>
    private void CloseGameAndSwapSaves(ref string saveOfOtherDevice)
    {
        _game.Close();
        var thisDevice = ReadSaveFile();
        PlayerDataFiles.WriteText(KeyValueStore.FileName, saveOfOtherDevice);
        saveOfOtherDevice = thisDevice;
        // Prevents the game from overwriting the save file.
        _game.SimulateCrash();
    }

    private void SwitchToOtherDevice(ref string saveOfOtherDevice)
    {
        CloseGameAndSwapSaves(ref saveOfOtherDevice);
        StartServerAndPaymentStore();
        _game.Start();
        WaitUntilIdle();
    }

    private void DeleteAccount()
    {
        OpenSettings();
        // Opens the popup directly instead of through a button. Like LogOut, the method does not
        // check the outcome, so it can be used when the server refuses the deletion.
        PopupManager.Open<DeleteAccountPopup>();
        _game.RunUntilIdle();
        _game.Tap("DeleteMyAccountButton");
        WaitUntilIdle();
    }

    /// <summary>
    /// Brings the game from the board or the home screen to the settings. The loop ends once no
    /// popup is open, so it relies on Escape closing whatever popup is shown.
    /// </summary>
    private void OpenSettings()
    {
        WaitUntilIdle();
        if (_game.ScreenName == "board")
            _game.Tap("HomeButton");
        WaitUntilIdle();
        for (; _game.PopupName != "none"; WaitUntilIdle())
            _game.PressKey(Key.Escape);
        _game.Tap("SettingsButtonController");
        _game.RunUntilIdle();
    }

    private void WaitUntilIdle()
    {
        // The game can look idle although something is about to happen, such as the restart 2.5
        // seconds after a logout. Three seconds let it begin before the idle check.
        _game.RunFor(3);
        _game.RunUntilIdle();
    }
}
