/*
 * Tests how mails arrive, are read, claimed and deleted, by tapping through the real screens of a
 * game that talks to an in-memory server. The constructor connects the two and brings the player
 * to level 3, for which the server has the welcome mail. ConnectGameToMailServer passes requests
 * on and changes the responses according to three fields that the tests set: _modifyClaimResponse,
 * _isServerMailListEmpty and _outdatedMailListResponse. CrashAndRestart keeps the server and these
 * fields but drops what the game has not saved. Some tests switch to the built-in server instead
 * and post their mails with InboxCheats.
 */
using Tests.RewardsTests;
using Tests.ScreensTests;
using static Tests.ItemCodes;

namespace Tests.InboxTests;

/// <summary>The welcome mail gives 30 energy and 5 gems at level 3. The server stores mails as coupons.</summary>
public sealed class MailTests : ScreenTestBase
{
    private const string ServerUrl = "https://backend.example";

    private const int GemCountInMail = 5;

    private const string WelcomeMailId = "welcome";

    private const int MakeupSetId = 11,
        AxeBoosterId = (int)BoosterType.Axe,
        UnknownTutorialStepId = 77777;

    /// <summary>
    /// Belongs to the test and not to the game, so it still knows after a crash which mails were
    /// claimed.
    /// </summary>
    private readonly LocalServer _server;
    /// <summary>
    /// Read after the level-up, so that gems gained later come from mails.
    /// </summary>
    private readonly int _gemsBeforeClaim;

    /// <summary>Null means that the response gets lost.</summary>
    private Func<HttpResponse, HttpResponse?> _modifyClaimResponse = response => response;

    /// <summary>
    /// Concerns only requests for the list. A claim still reaches the server, so a mail can be
    /// claimed that is no longer listed.
    /// </summary>
    private bool _isServerMailListEmpty;

    /// <summary>
    /// Replaces the response to list requests once it is set, unless _isServerMailListEmpty is
    /// true, which is checked first.
    /// </summary>
    private HttpResponse? _outdatedMailListResponse;

    public MailTests()
    {
        // Features and address have to be set before the game starts, and the server has to be
        // connected before its first request. The game that is already running is therefore closed
        // first.
        HeadlessGame.EnableGameFeatures("Inbox", "Leaderboard");
        AppSettings.SettingOverridesByName["BackendAddress"] = ServerUrl;
        _server = new InMemoryServerFiles().CreateServer();
        Game.Close();
        ConnectGameToMailServer();
        Game.Start();
        Game.RunFor(1);
        Game.User.Level = 3;
        // The level is set directly, so the event that ends a level-up has to be raised by hand.
        // The game then gets a second to react before the gems are read.
        EventBus<CustomerTaskEvents.PlayerOrEventLevelUpFinished>.Raise(new(Game.User, IsOnEventBoard: false));
        Game.RunFor(1);
        _gemsBeforeClaim = Game.User.Gem;
    }

    private void LetServerRespondNormally() => _modifyClaimResponse = response => response;

    /// <summary>The save is written at most every three seconds.</summary>
    private void WaitUntilSaveIsWritten() => Game.RunFor(4);

    private int InboxMailCount => InboxService.GetMailCount();

    /// <summary>
    /// The seconds place the crash at different steps of the claim. With 0 no game time passes
    /// after the tap, while 2 seconds leave time for the response.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(0.1f)]
    [InlineData(0.5f)]
    [InlineData(2)]
    public void ACrashDuringTheClaimOfAMailDoesNotGrantItTwice(float secondsUntilCrash)
    {
        OpenMail();
        Game.Tap("ClaimButton");
        if (secondsUntilCrash > 0)
            Game.RunFor(secondsUntilCrash);
        CrashAndRestart();
        // After an early crash the mail is still in the inbox.
        if (InboxMailCount > 0)
            ClaimMailReward();
        // The second crash checks the save: the gems must still be there, and the mail must not
        // return.
        CrashAndRestart();
        AssertMailRewardIsGrantedOnce();
    }

    [Fact]
    public void AMailIsMarkedAsOpenedWhenThePlayerOpensIt()
    {
        Assert.False(InboxService.GetMails()[0].IsMailOpened());
        OpenMail();
        Assert.True(InboxService.GetMails()[0].IsMailOpened());
    }

    [Fact]
    public void AMailClaimWhoseResponseWasLostCanBeRepeatedAfterACrash()
    {
        ClaimMailRewardAndLoseResponse();
        Assert.Equal(_gemsBeforeClaim, Game.User.Gem);

        CrashAndRestart();
        // The server has already accepted the claim and does not send a used coupon again, so it
        // is the saved pending claim that keeps the mail in the inbox.
        Assert.Equal(1, InboxMailCount);
        LetServerRespondNormally();
        ClaimMailReward();
        AssertMailRewardIsGrantedOnce();
    }

    [Fact]
    public void AFailedMailClaimUnblocksTheInputAndCanBeRepeated()
    {
        OpenMail();
        // The server processes the claim before its response is replaced, so the game sees a
        // failure although the server counts the mail as claimed.
        _modifyClaimResponse = _ => new(500, "");
        Game.Tap("ClaimButton");
        Game.RunFor(1);
        Assert.True(Game.AcceptsInput, "after an error of the server");
        Assert.Equal(nameof(InboxMailPopup), Game.PopupName);
        Assert.Equal(_gemsBeforeClaim, Game.User.Gem);

        const int SecondsUntilTimeout = 8;
        _modifyClaimResponse = _ => null;
        Game.Tap("ClaimButton");
        Game.RunFor(SecondsUntilTimeout);
        Assert.True(Game.AcceptsInput, "after the timeout of a lost response");

        // The server has processed this claim twice by now. Its normal response is therefore the
        // one to a repeated claim, and the game still has to grant the reward.
        LetServerRespondNormally();
        Game.Tap("ClaimButton");
        WaitUntilIdle();
        Assert.Equal(nameof(InboxPopup), Game.PopupName);
        Assert.Equal(_gemsBeforeClaim + GemCountInMail, Game.User.Gem);
    }

    /// <summary>
    /// If the response to an earlier claim got lost, the server accepts the repeated claim, but its response names no mail.
    /// </summary>
    [Fact]
    public void AMailCanBeClaimedEvenIfTheServerNoLongerListsIt()
    {
        OpenMail();
        // The mail is opened before the list is emptied, because OpenMail needs a row to tap.
        _isServerMailListEmpty = true;
        ClaimMailRewardWithServerStatus(statusCode: 200);
        AssertMailRewardIsGrantedOnce();
        CrashAndRestart();
        AssertMailRewardIsGrantedOnce();
    }

    [Fact]
    public void AFailedMailClaimCanBeRepeatedEvenIfTheServerNoLongerListsTheMail()
    {
        OpenMail();
        _isServerMailListEmpty = true;
        ClaimMailRewardWithServerStatus(statusCode: 500);
        AssertMailRewardIsNotGranted();

        // The mail popup is still open after the failure, so the button can be tapped again
        // without opening the mail anew.
        ClaimMailRewardWithServerStatus(statusCode: 200);
        AssertMailRewardIsGrantedOnce();
        CrashAndRestart();
        AssertMailRewardIsGrantedOnce();
    }

    [Fact]
    public void AMailClaimThatCannotBeSavedIsNeitherSentNorKeptAsPending()
    {
        var isClaimSent = false;
        // Runs only when a claim reaches the server, so the flag shows whether one was sent. The
        // response itself is passed on unchanged.
        _modifyClaimResponse = response =>
        {
            isClaimSent = true;
            return response;
        };
        OpenMail();
        // No file can be written from here on. The game has to save a claim before it sends it, as
        // otherwise a crash could lose a claim that the server has accepted.
        PlayerDataFiles.IsFileLockSimulated = _ => true;
        Game.Tap("ClaimButton");
        Game.RunFor(3);
        Assert.False(isClaimSent);
        AssertMailRewardIsNotGranted();
        // The lock is lifted before the restart, so that the game can use its files again.
        PlayerDataFiles.IsFileLockSimulated = null;

        // A pending claim would keep the mail in the inbox.
        _isServerMailListEmpty = true;
        Game.Restart();
        Assert.Equal(0, InboxMailCount);
    }

    [Fact]
    public void ANewMailArrivesWithTheNextRefreshAndIsShownAsUnread()
    {
        OpenMailAndReceiveAnotherMail();
        Assert.Equal(2, InboxMailCount);

        ReturnToInbox();
        var rows = Node.Root.GetComponentsInChildren<InboxMailRow>();
        Assert.Equal(2, rows.Count);
        // The welcome mail comes first and the new one second. Only the first was opened, so
        // exactly one icon is active in each row, and a different one.
        var (readMail, newMail) = (rows[0], rows[1]);
        Assert.True(readMail.OpenedMailIcon.Active);
        Assert.False(readMail.ClosedMailIcon.Active);
        Assert.False(newMail.OpenedMailIcon.Active);
        Assert.True(newMail.ClosedMailIcon.Active);
    }

    [Fact]
    public void TheSaveContainsWhichMailsWereRead()
    {
        OpenMailAndReceiveAnotherMail();
        // Without this wait the crash could come before the opened mark is written, and both mails
        // would count as new.
        WaitUntilSaveIsWritten();
        CrashAndRestart();
        WaitUntilIdle();
        Assert.Equal(["read", "new"], InboxService.GetMails().Select(mail => mail.IsMailOpened() ? "read" : "new"));
    }

    [Fact]
    public void OpeningTheInboxReportsTheNumberOfMails()
    {
        OpenMailAndReceiveAnotherMail();
        // Created before the return to the inbox, because it has to be listening when the popup
        // reports that it opened.
        var popupReports = new RecordedBusEvents<AnalyticsEvents.PopupOpenedOrClosed>();
        ReturnToInbox();
        string reportedMailCount = popupReports.Single(report => report is { PopupName: "inbox", IsClosed: false }).PopupDetail;
        Assert.Equal("2", reportedMailCount);
    }

    /// <summary>
    /// Leaves the welcome mail open and read, with a second, unread mail in the inbox. Callers that
    /// need the list of mails go back with ReturnToInbox.
    /// </summary>
    private void OpenMailAndReceiveAnotherMail()
    {
        OpenMail();
        SendMailWithLipsticksAndAxes();
        RefreshMailsFromServer();
    }

    private void ReturnToInbox()
    {
        Game.PressKey(Key.Escape);
        WaitUntilIdle();
    }

    [Fact]
    public void AMailShowsItsOwnTextAndGrantsItsItemsAndBoosters()
    {
        SendMailWithLipsticksAndAxes();
        RefreshMailsFromServer();
        // With the welcome mail out of the way, the next tap on a mail holder opens the new one.
        ClaimWelcomeMail();
        Tap("InboxMailHolder");
        Assert.Equal("For you", GetText("InboxMailPopup/MailTitleText"));
        Assert.Equal("Two lipsticks", GetText("InboxMailPopup/MailDescriptionText"));
        Assert.Equal("November 14, 2023", GetText("InboxMailPopup/MailDateText"));

        // Counted after the welcome mail is claimed, so that its energy and gems are not part of
        // the difference.
        var before = OwnedRewardCounter.CountOwnedRewards(User);
        Tap("ClaimButton");
        RewardEntry[] rewards = [RewardEntry.CreateForItem(MakeupSetId, level: 3, 2), RewardEntry.CreateForBooster(AxeBoosterId, 3)];
        Assert.Equal(OwnedRewardCounter.SumRewardAmountsByKey(rewards), User.GetRewardsGainedSince(before));

        void ClaimWelcomeMail() => ClaimMailReward();
    }

    [Fact]
    public void DeletingAllMailsHidesTheBadge()
    {
        OpenMail();
        var badge = Node.Root.GetComponentInChildren<SettingsButtonController>()!.NotificationBadge.Badge;
        // Checked before the deletion, as a badge that was hidden all along would also pass the
        // last check.
        Assert.True(badge.Active);

        InboxService.DeleteAllMails();
        Assert.False(badge.Active);
    }

    [Fact]
    public void DeletingAllMailsDeletesAPendingClaim()
    {
        ClaimMailRewardAndLoseResponse();
        InboxService.DeleteAllMails();
        // A pending claim would bring the mail back.
        _isServerMailListEmpty = true;
        // The deletion has to be in the save before the crash. Otherwise the older save with the
        // pending claim would be loaded.
        WaitUntilSaveIsWritten();
        CrashAndRestart();
        Assert.Equal(0, InboxMailCount);
    }

    [Fact]
    public void AClaimedMailDoesNotReturnWithAnOutdatedListFromTheServer()
    {
        // Taken before the claim, so the welcome mail is still in it. The later mail with gems is
        // not, which is why the inbox has to be empty at the end.
        var listBeforeClaim = RequestMailList();
        Assert.Contains(WelcomeMailId, listBeforeClaim.Text);

        ClaimMailReward();
        // The game requests the list of mails only if the server has an unclaimed mail.
        SendMailWithGems();
        _outdatedMailListResponse = listBeforeClaim;
        RefreshMailsFromServer();
        Assert.Equal(0, InboxMailCount);
        AssertMailRewardIsGrantedOnce();

        // Asks the server directly with the player's id and token, so the game does not notice the
        // request.
        HttpResponse RequestMailList()
        {
            var player = Game.GameRoot.BackendAccountController.LeaderboardEntity;
            return _server.RespondToRequest(
                new(BackendApiConfig.GetCouponListEndpoint(player.corvane_id)) { Headers = new() { ["Authorization"] = player.token } }
            );
        }
    }

    [Fact]
    public void TheSaveKeepsTheIdsOfTheLast200ClaimedMails()
    {
        var claimedIds = Game.GameRoot.PlayerSave.CouponEntity!.PaidIDs;
        const int SavedIdCount = 200;
        // The ids "0" to "199" fill the list to its limit. Claiming the welcome mail makes 201, so
        // one id has to go, and it must not be the newest.
        claimedIds.AddRange(Enumerable.Range(0, SavedIdCount).Select(number => $"{number}"));
        ClaimMailReward();
        Assert.Equal(SavedIdCount, claimedIds.Count);
        Assert.Contains(WelcomeMailId, claimedIds);
    }

    [Fact]
    public void ACouponForATutorialStepCompletesTheStep()
    {
        var useCount = SendTutorialCouponAndCountUses((int)TutorialStepId.TakeFirstBox);
        Assert.Equal(1, useCount);
        Assert.True(Game.GameRoot.PlayerSave.IsTutorialStepCompleted((int)TutorialStepId.TakeFirstBox));

        // The server does not send a used coupon again, so the save must contain its tutorial step.
        WaitUntilSaveIsWritten();
        CrashAndRestart();
        Assert.True(Game.GameRoot.PlayerSave.IsTutorialStepCompleted((int)TutorialStepId.TakeFirstBox));
    }

    [Fact]
    public void ACouponForAnUnknownTutorialStepIsNotUsedAndCompletesNoOtherStep()
    {
        // The coupon stays unused, so a game version that knows the step can still apply it.
        var useCount = SendTutorialCouponAndCountUses(UnknownTutorialStepId);
        Assert.Equal(0, useCount);

        WaitUntilSaveIsWritten();
        CrashAndRestart();
        // One step is checked as an example.
        Assert.False(Game.GameRoot.PlayerSave.IsTutorialStepCompleted((int)TutorialStepId.TakeFirstBox));
    }

    /// <summary>Returns how often the game has reported the coupon as used.</summary>
    private int SendTutorialCouponAndCountUses(int tutorialStepId)
    {
        // Counts the requests to "/coupon/use" that reach the server. Nothing else is claimed
        // here, so they come from the tutorial coupon.
        var useCount = 0;
        _modifyClaimResponse = response =>
        {
            useCount++;
            return response;
        };
        SendMail(
            new()
            {
                coupon_id = "tutorial",
                tutorial_steps = [new() { index = tutorialStepId }],
                is_active = true,
            }
        );
        // The coupon is fetched by the new start, and the game handles it without a tap from the
        // player.
        CrashAndRestart();
        WaitUntilIdle();
        // This is the welcome mail. The tutorial coupon adds no mail, whether or not its step is
        // known.
        Assert.Equal(1, InboxMailCount);
        return useCount;
    }

    [Fact]
    public void ACouponCompletesTheTutorialStepsThatTheGameKnowsAndIsNotShownAsMail()
    {
        RestartWithBuiltInServer();
        // One known and one unknown step are sent together: the unknown one must not stop the
        // other from being completed.
        SendCouponWithoutReward($"{(int)TutorialStepId.TakeFirstBox} {UnknownTutorialStepId}");
        Assert.True(Game.GameRoot.PlayerSave.IsTutorialStepCompleted((int)TutorialStepId.TakeFirstBox));
        Assert.Equal(0, InboxMailCount);

        void SendCouponWithoutReward(string tutorialSteps) => InboxCheats.PostLetter(gem: 0, lessons: tutorialSteps);
    }

    [Fact]
    public void AMailWithAnItemThatThisGameVersionDoesNotKnowIsNotShown()
    {
        // A single unknown item holds back the whole mail, so the player does not claim it and
        // miss a part of the reward.
        const string UnknownItem = "99999_1";
        RestartWithBuiltInServer();
        // The game knows the other rewards of the mail.
        SendMailWithGemsItemsAndAxe(gems: 2, items: $"{MakeupLevel3} {UnknownItem}");
        Assert.Equal(0, InboxMailCount);
    }

    /// <summary>
    /// Sends the booster by its id alone, which grants one axe.
    /// </summary>
    private static void SendMailWithGemsItemsAndAxe(int gems, string items) =>
        InboxCheats.PostLetter(gem: gems, items: items, boosters: $"{AxeBoosterId}");

    [Fact]
    public void AMailCanGrantGemsItemsAndBoostersTogether()
    {
        const int Gems = 2;
        RestartWithBuiltInServer();
        SendMailWithGemsItemsAndAxe(Gems, items: MakeupLevel3);
        // Counted after the mail is sent but before it is claimed, so the difference of 1 comes
        // from the claim.
        var axesBefore = CountAxes();
        ClaimMailReward();
        Assert.Equal(_gemsBeforeClaim + Gems, Game.User.Gem);
        Assert.Equal(axesBefore + 1, CountAxes());
        Assert.Contains(Game.User.ActiveRewards, reward => reward.SetID == MakeupSetId);

        int CountAxes() => Game.User.Boosters.Find(booster => booster.ID == AxeBoosterId)!.BoosterCount;
    }

    /// <summary>
    /// Takes the welcome mail to be the only one in the inbox. Too many gems would mean a second
    /// payment, too few a lost one.
    /// </summary>
    private void AssertMailRewardIsGrantedOnce()
    {
        Assert.Equal(0, InboxMailCount);
        Assert.Equal(_gemsBeforeClaim + GemCountInMail, Game.User.Gem);
    }

    /// <summary>Without a server address, the game uses its built-in server, which has no mail.</summary>
    private void RestartWithBuiltInServer()
    {
        Game.Close();
        AppSettings.SettingOverridesByName["BackendAddress"] = "";
        Game.Start();
    }

    private void ConnectGameToMailServer() => Http.AddLocalServer(ServerUrl, request =>
        {
            // Refuses lists and claims whose address does not end with the id of this device. The
            // game has to send it with both, or the tests fail.
            if (request.Url.Contains("/coupon") && !request.Url.EndsWith($"={Installation.DeviceId}"))
                return new(403);
            // "/coupon?" matches the list but not "/coupon/use", so claims go past this check and
            // the next one.
            if (_isServerMailListEmpty && request.Url.Contains("/coupon?"))
                return new(200, """{"coupons":[]}""");
            if (_outdatedMailListResponse != null && request.Url.Contains("/coupon?"))
                return _outdatedMailListResponse;
            // The server expects a path without the address in front. It handles the request
            // before _modifyClaimResponse is called, so a response that gets lost still belongs to
            // a processed claim.
            var response = _server.RespondToRequest(request with { Url = request.Url[ServerUrl.Length..] });
            return request.Url.Contains("/coupon/use") ? _modifyClaimResponse(response) : response;
        });

    private void SendMailWithLipsticksAndAxes() =>
        SendMail(
            new()
            {
                coupon_id = "parcel",
                custom_description = new() { header = "For you", text = "Two lipsticks" },
                items =
                [
                    new()
                    {
                        set_id = MakeupSetId,
                        level = 3,
                        quantity = 2,
                    },
                ],
                boosters = [new() { id = AxeBoosterId, quantity = 3 }],
                created_at = 1_700_000_000_000, // 14 November 2023
                updated_at = 1_800_000_000_000,
                is_active = true,
            }
        );

    private void SendMailWithGems() =>
        SendMail(
            new()
            {
                coupon_id = "gems",
                currencies = [new() { id = (int)CollectableType.Gem, quantity = 2 }],
                is_active = true,
            }
        );

    /// <summary>
    /// Puts the mail on the server only. The game learns of it with the next refresh or start.
    /// </summary>
    private void SendMail(CouponDTO mail) => _server.AddCoupon(Game.GameRoot.BackendAccountController.LeaderboardEntity.corvane_id, mail);

    /// <summary>
    /// Mails are fetched as part of the leaderboard refresh. Nothing waits for the task, so the
    /// game runs for a second to let the responses arrive.
    /// </summary>
    private void RefreshMailsFromServer()
    {
        Game.GameRoot.BackendAccountController.RefreshLeaderboards().FireAndForget();
        Game.RunFor(1);
    }

    private void CrashAndRestart()
    {
        Game.SimulateCrash();
        // Connected again before the start, so that the restarted game reaches the same server
        // with its first requests.
        ConnectGameToMailServer();
        Game.Start();
    }

    /// <summary>
    /// Leaves a pending claim: the server has accepted it, but the game has granted nothing.
    /// Responses keep getting lost until LetServerRespondNormally is called.
    /// </summary>
    private void ClaimMailRewardAndLoseResponse()
    {
        _modifyClaimResponse = _ => null;
        OpenMail();
        Game.Tap("ClaimButton");
        Game.RunFor(3);
    }

    private void AssertMailRewardIsNotGranted()
    {
        Assert.Equal(1, InboxMailCount);
        Assert.Equal(_gemsBeforeClaim, Game.User.Gem);
    }

    private void ClaimMailReward()
    {
        OpenMail();
        Game.Tap("ClaimButton");
        WaitUntilIdle();
    }

    /// <summary>The server's response names no mail.</summary>
    private void ClaimMailRewardWithServerStatus(int statusCode)
    {
        // The mail has to be open already, as only its button is tapped. The changed response
        // stays in place for later claims.
        _modifyClaimResponse = _ => new(statusCode, """{"coupons":[]}""");
        Game.Tap("ClaimButton");
        WaitUntilIdle();
    }

    /// <summary>
    /// Starts from the board or the home screen, closes a popup that is in the way and ends with
    /// the first mail open. The inbox must not be empty.
    /// </summary>
    private void OpenMail()
    {
        WaitUntilIdle();
        if (Game.ScreenName == "board")
            Tap("HomeButton");
        if (Game.PopupName != "none")
            Game.PressKey(Key.Escape);
        WaitUntilIdle();
        Tap("SettingsButtonController");
        Tap("InboxButton");
        Tap("InboxMailHolder");
    }
}
