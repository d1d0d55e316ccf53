/*
 * Plays the inbox through its real screens, with the game talking to an in-memory town behind a
 * local address. The constructor starts the game against that town and lifts the player to level
 * 3, and the tests then tap their way to the letter with OpenLetter or Claim. Serve stands between
 * game and town and changes answers according to _onClaim, _isWithdrawn and _lateList, which a
 * test may set at any moment. KillAndStart cuts the game off as a crash would, while the town and
 * these fields live on. Results are judged by the number of letters and by the gems compared with
 * _gems.
 */
using Tests.RewardsTests;
using Tests.ScreensTests;

namespace Tests.InboxTests;

/// <summary>A player reaches level 3 and finds a letter with 30 energy and 5 gems. The town is behind an address, so answers can get lost.</summary>
public sealed class InboxPlayTests : ScreenTest
{
    private const string Address = "https://backend.example";

    private readonly LocalServer _town;
    /// <summary>
    /// Receives the town's answer to a claim after the town has processed it. Returning null loses
    /// the answer, so the town may count a claim as made of which the game has heard nothing.
    /// </summary>
    private Func<HttpResponse, HttpResponse?> _onClaim = answer => answer;
    private int _gems;
    /// <summary>
    /// Empties only the list of letters. Claims still reach the town, because their address
    /// contains "/coupon/use" and not "/coupon?".
    /// </summary>
    private bool _isWithdrawn;
    private HttpResponse? _lateList;

    public InboxPlayTests()
    {
        HeadlessEngine.EnableFeatures("Inbox", "Leaderboard");
        Settings.Overrides["BackendAddress"] = Address;
        _town = new InMemoryServerFiles().CreateServer();
        // Address and features are set before the new start, and Serve comes before Start so that
        // the first requests already find the town.
        Game.Close();
        Serve();
        Game.Start();
        Game.RunFor(1);
        Game.User.Level = 3;
        // Setting the level does not go through the usual level-up, so its closing event is raised
        // by hand. The gems are read only after the game has had a second to react.
        EventBus<TaskEvents.LevelUpClosed>.Raise(new(Game.User, IsEventBoard: false));
        Game.RunFor(1);
        _gems = Game.User.Gem;
    }

    private int Letters => InboxService.GetMailCount();

    /// <summary>
    /// The delays put the crash at different moments of the claim: 0 kills the game right after the
    /// tap with no game time between, while 2 leaves two seconds for the answer.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(0.1f)]
    [InlineData(0.5f)]
    [InlineData(2)]
    public void Whenever_the_game_dies_after_the_tap_the_gift_is_paid_once(float seconds)
    {
        Assert.False(InboxService.GetMails()[0].IsMailOpened());
        OpenLetter();
        Assert.True(InboxService.GetMails()[0].IsMailOpened());
        Game.Tap("ClaimButton");
        if (seconds > 0)
            Game.RunFor(seconds);
        KillAndStart();
        // Depending on the delay, the letter is either paid already or still waiting. Both ways
        // must end at the same number of gems.
        if (Letters > 0)
            Claim();
        // A second kill shows that the payment was saved, and that the letter neither comes back
        // nor pays again.
        KillAndStart();
        Assert.Equal((0, _gems + 5), (Letters, Game.User.Gem));
    }

    [Fact]
    public void A_claim_whose_answer_got_lost_can_be_made_again_after_a_kill()
    {
        _onClaim = _ => null;
        OpenLetter();
        Game.Tap("ClaimButton");
        Game.RunFor(3);
        Assert.Equal(_gems, Game.User.Gem);
        KillAndStart();
        _onClaim = answer => answer;
        // The town has already processed the first claim, so the letter is still here because the
        // game saved its claim before the kill.
        Assert.Equal(1, Letters);
        Claim();
        Assert.Equal((0, _gems + 5), (Letters, Game.User.Gem));
    }

    [Fact]
    public void A_refused_claim_frees_the_input_and_can_be_tried_again()
    {
        _onClaim = _ => new(500, "");
        OpenLetter();
        Game.Tap("ClaimButton");
        Game.RunFor(1);
        Assert.Equal((nameof(InboxMailPopup), true, _gems), (Game.PopupName, Game.AcceptsInput, Game.User.Gem));
        // This time no answer comes at all, so the input is freed only once the game gives up
        // waiting. That is why it runs for 8 seconds and not for 1.
        _onClaim = _ => null;
        Game.Tap("ClaimButton");
        Game.RunFor(8);
        Assert.True(Game.AcceptsInput);
        _onClaim = answer => answer;
        Game.Tap("ClaimButton");
        Settle();
        Assert.Equal((nameof(InboxPopup), _gems + 5), (Game.PopupName, Game.User.Gem));
    }

    /// <summary>The first report may have arrived without its answer, and the letter may have been withdrawn since.</summary>
    [Theory]
    [InlineData(200)]
    [InlineData(500)]
    public void AnAnswerNeedNotNameTheLetterThatIsPaid(int first)
    {
        OpenLetter();
        // Set only after the letter is open, since with an empty list it might not be there to
        // tap.
        _isWithdrawn = true;
        _onClaim = _ => new(first, """{"coupons":[]}""");
        Game.Tap("ClaimButton");
        Settle();
        // A first answer of 200 pays at once. After a 500 the letter has to stay unpaid, and the
        // second report, answered with 200 and an empty list, pays it.
        if (first == 500)
        {
            Assert.Equal((1, _gems), (Letters, Game.User.Gem));
            _onClaim = _ => new(200, """{"coupons":[]}""");
            Game.Tap("ClaimButton");
            Settle();
        }
        Assert.Equal((0, _gems + 5), (Letters, Game.User.Gem));
        KillAndStart();
        Assert.Equal((0, _gems + 5), (Letters, Game.User.Gem));
    }

    [Fact]
    public void OnAFullDiskNothingIsClaimed()
    {
        var isReported = false;
        _onClaim = answer =>
        {
            isReported = true;
            return answer;
        };
        OpenLetter();
        // Makes writing the save fail. A claim has to be saved before it is reported, so the town
        // must not hear of it.
        DataFiles.IsHeldByOtherProgram = _ => true;
        Game.Tap("ClaimButton");
        Game.RunFor(3);
        Assert.Equal((1, _gems, false), (Letters, Game.User.Gem, isReported));
        DataFiles.IsHeldByOtherProgram = null;
        // Nobody takes it for a claim under way, which would have its letter whatever the town says.
        _isWithdrawn = true;
        Game.Restart();
        Assert.Equal(0, Letters);
    }

    [Fact]
    public void A_letter_that_is_posted_while_the_game_runs_comes_with_the_next_news_from_the_town()
    {
        // Opening the first letter marks it as read, which sets it apart from the one posted next.
        OpenLetter();
        Post(
            new()
            {
                coupon_id = "parcel",
                custom_description = new() { header = "For you", text = "Two combs" },
                items =
                [
                    new()
                    {
                        set_id = 11,
                        level = 3,
                        quantity = 2,
                    },
                ],
                boosters = [new() { id = 1, quantity = 3 }],
                created_at = 1_700_000_000_000,
                updated_at = 1_800_000_000_000,
                is_active = true,
            }
        );
        RefreshTown();
        Assert.Equal(2, Letters);
        // Has to listen before Escape is pressed, because going back to the inbox raises the event
        // that is checked.
        var screens = new Heard<ReportEvents.PopupStatusChanged>();
        Game.PressKey(Key.Escape);
        Settle();
        Assert.Equal("2", screens.Single(screen => screen is { Name: "inbox", IsClosed: false }).Detail);
        // Only the new one shines, also after a restart.
        var letters = Node.Root.GetComponentsInChildren<InboxMailRow>();
        Assert.Equal([(true, false), (false, true)], letters.Select(letter => (letter.OpenedIcon.Active, letter.ClosedIcon.Active)));
        Game.RunFor(4);
        KillAndStart();
        Settle();
        Assert.Equal([true, false], InboxService.GetMails().Select(mail => mail.IsMailOpened()));
        // The welcome letter is claimed first, so that the parcel is the only one left to tap and
        // the 5 gems are not counted among its rewards.
        Claim();
        Tap("InboxMailHolder");
        // The date comes from created_at: 1,700,000,000,000 milliseconds after 1970 is 14 November
        // 2023, whereas updated_at lies in 2027.
        Assert.Equal(
            ("For you", "Two combs", "14 November 2023"),
            (TextOf("InboxMailPopup/MailTitleText"), TextOf("InboxMailPopup/MailDescriptionText"), TextOf("InboxMailPopup/MailDateText"))
        );
        var before = PlayersOwn.Count(User);
        Tap("ClaimButton");
        Assert.Equal(PlayersOwn.Sum([RewardEntry.CreateItem(11, 3, 2), RewardEntry.CreateBooster(1, 3)]), User.Since(before));
    }

    [Fact]
    public void WithAnAccountGoesTheClaimThatWasUnderWay()
    {
        _onClaim = _ => null;
        OpenLetter();
        Game.Tap("ClaimButton");
        Game.RunFor(3);
        var badge = Node.Root.GetComponentInChildren<SettingsButtonController>()!.NotificationBadge.Badge;
        Assert.True(badge.Active);
        InboxService.DeleteAllMails();
        Assert.False(badge.Active);
        // With an empty list from the town, a letter after the kill could only come from a claim
        // that outlived the deletion.
        _isWithdrawn = true;
        Game.RunFor(4);
        KillAndStart();
        Assert.Equal(0, Letters);
    }

    [Fact]
    public void A_list_from_before_the_claim_does_not_bring_the_letter_back()
    {
        var player = Game.Master.LeaderboardController.LeaderboardEntity;
        HttpRequest question = new(ApiConfig.GetCouponEndpoint(player.corvane_id)) { Headers = new() { ["Authorization"] = player.token } };
        // Asks the town directly, past the game, to keep a list in which the welcome letter is
        // still unclaimed.
        var list = _town.ProcessRequest(question);
        Assert.Contains("welcome", list.Text);
        var paid = Game.Master.BoardEntity.CouponEntity!.PaidIDs;
        // Fills the list with the ids "0" to "199". The claim adds one more, yet the count must
        // stay at 200, so an older id has to make room.
        paid.AddRange(Enumerable.Range(0, 200).Select(number => $"{number}"));
        Claim();
        Assert.Equal(200, paid.Count);
        // The game asks for the list only while the town has an unclaimed letter. Without this
        // one, the late list would never be delivered.
        PostGems();
        _lateList = list;
        RefreshTown();
        Assert.Equal((0, _gems + 5), (Letters, Game.User.Gem));
    }

    [Theory]
    [InlineData(29, 1)]
    [InlineData(77777, 0)]
    public void Only_lessons_that_the_game_knows_use_a_coupon_up(int lesson, int reports)
    {
        var reported = 0;
        _onClaim = answer =>
        {
            reported++;
            return answer;
        };
        Post(
            new()
            {
                coupon_id = "lesson",
                tutorial_steps = [new() { index = lesson }],
                is_active = true,
            }
        );
        KillAndStart();
        Settle();
        // The one letter is the welcome letter, as the lesson coupon is not shown. Lesson 29 is
        // reported once, while 77777 is unknown and its coupon stays unused.
        Assert.Equal((1, reports), (Letters, reported));
        // It is used up, and so nobody would tell her a second time.
        Game.RunFor(4);
        KillAndStart();
        Assert.Equal(reports > 0, Game.Master.BoardEntity.IsTutorialStepCompleted(29));
    }

    [Fact]
    public void A_coupon_may_also_skip_lessons_and_one_with_an_item_of_a_later_version_waits_for_it()
    {
        Game.Close();
        Settings.Overrides["BackendAddress"] = "";
        Game.Start();
        // The unknown lesson 77777 must not keep the known lesson 29 from being completed.
        InboxCheats.PostLetter(gem: 0, lessons: "29 77777");
        Assert.True(Game.Master.BoardEntity.IsTutorialStepCompleted(29));
        Assert.Equal(0, Letters);
        // One unknown item, 99999_1, holds back the whole letter with its gems and booster. The
        // next letter lacks only that item and is shown.
        InboxCheats.PostLetter(gem: 2, items: "11_3 99999_1", boosters: "1");
        Assert.Equal(0, Letters);
        InboxCheats.PostLetter(gem: 2, items: "11_3", boosters: "1");
        var wand = Game.User.Boosters.Find(booster => booster.ID == 1)!.BoosterCount;
        Claim();
        Assert.Equal((_gems + 2, wand + 1), (Game.User.Gem, Game.User.Boosters.Find(booster => booster.ID == 1)!.BoosterCount));
        Assert.Contains(Game.User.ActiveRewards, reward => reward.SetID == 11);
    }

    private void Serve() => Http.AddLocalServer(Address, request =>
        {
            // Lists and claims alike are refused unless the address ends with the id of this
            // device, so a request that leaves it out fails the tests.
            if (request.Url.Contains("/coupon") && !request.Url.EndsWith($"={MasterController.GetDeviceUniqueIdentifier()}"))
                return new(403);
            if (_isWithdrawn && request.Url.Contains("/coupon?"))
                return new(200, """{"coupons":[]}""");
            if (_lateList != null && request.Url.Contains("/coupon?"))
                return _lateList;
            // The town knows only paths, so the address is cut off the front. It processes a claim
            // before _onClaim can change or lose the answer.
            var answer = _town.ProcessRequest(request with { Url = request.Url[Address.Length..] });
            return request.Url.Contains("/coupon/use") ? _onClaim(answer) : answer;
        });

    private void PostGems() =>
        Post(
            new()
            {
                coupon_id = "gems",
                currencies = [new() { id = (int)CollectableType.Gem, quantity = 2 }],
                is_active = true,
            }
        );

    private void Post(CouponDTO letter) => _town.AddCoupon(Game.Master.LeaderboardController.LeaderboardEntity.corvane_id, letter);

    /// <summary>
    /// The letters come along with the leaderboard. The refresh is started without waiting for it,
    /// and the second of game time lets its answers arrive.
    /// </summary>
    private void RefreshTown()
    {
        Game.Master.LeaderboardController.RefreshLeaderboard().FireAndForget();
        Game.RunFor(1);
    }

    private void KillAndStart()
    {
        Game.SimulateCrash();
        // The town is connected again before the start, so that the new run of the game reaches it
        // with its first requests.
        Serve();
        Game.Start();
    }

    private void Claim()
    {
        OpenLetter();
        Game.Tap("ClaimButton");
        Settle();
    }

    /// <summary>
    /// Works from the board or from home and leaves the first letter open. It needs at least one
    /// letter in the inbox.
    /// </summary>
    private void OpenLetter()
    {
        Settle();
        if (Game.ScreenName == "board")
            Tap("HomeButton");
        // A new level brings a box that shows itself.
        if (Game.PopupName != "none")
            Game.PressKey(Key.Escape);
        Settle();
        Tap("SettingsButtonController");
        Tap("InboxButton");
        Tap("InboxMailHolder");
    }
}
