namespace Tests.EndlessTreasureTests;

/// <summary>Where the trail leads.</summary>
public class EndlessTrailTests
{
    private static readonly int[] Packages = [101, 102, 103];

    private static BalanceEndlessConfigModel Shipped => Assets.Json<BalanceEndlessConfigModel>("defaults/default_endless_config.json");

    [Theory]
    [InlineData(0L, 1000L, true)]
    [InlineData(1000L, 1000L, true)]
    [InlineData(1001L, 1500L, false)]
    [InlineData(1500L, 1500L, false)]
    [InlineData(1501L, 2000L, true)]
    [InlineData(2001L, 2500L, false)]
    public void A_cycle_includes_its_last_moment_and_the_layouts_take_turns(long now, long end, bool isOdd) =>
        Assert.Equal((end, isOdd), EndlessTreasureOfferHandler.GetNextCyclePhase(now, 1000, 500));

    [Theory]
    [InlineData(3)]
    [InlineData(3, 101)]
    [InlineData(3, 102)]
    [InlineData(3, 103)]
    [InlineData(6)]
    [InlineData(6, 101)]
    [InlineData(6, 103, 102)]
    public void Restarts_do_not_change_the_way(int block, params int[] bought)
    {
        var layout = new EndlessLayout(block == 3 ? Shipped.EndlessOfferDataList! : Shipped.FashionOfferDataList!, block);
        var walked = Walk(restarts: false);
        Assert.Equal(walked, Walk(restarts: true));
        Assert.Equal(3, walked.TakeWhile(step => step == EndlessLayout.FreePackageID).Count());
        Assert.Equal("103", walked.Last(step => step != EndlessLayout.FreePackageID));

        List<string> Walk(bool restarts)
        {
            List<int> history = [7, .. bought];
            int index = 0;
            var trail = layout.GetEndlessOfferDataList(index, Packages, history);
            List<string> way = [];
            while (way.Count < 40)
            {
                if (restarts)
                    trail = layout.GetEndlessOfferDataList(index, Packages, history);
                string product = layout.StepAt(trail, index, startsOver: false).ProductId;
                way.Add(product);
                if (product != EndlessLayout.FreePackageID)
                    history.Add(int.Parse(product));
                index = layout.Advance(index, Packages, history, startsOver: false);
            }

            return way;
        }
    }

    [Fact]
    public void WhoeverBoughtWhatThisTrailDoesNotSellWalksItFromItsBeginning()
    {
        var layout = EndlessLayout.Standard(Shipped);
        Assert.Equal(layout.Steps, layout.GetEndlessOfferDataList(0, [.. Packages, 104], [101, 104]));
    }

    [Theory]
    [InlineData(false, GameRewardType.Collectable)]
    [InlineData(true, GameRewardType.Item)]
    public void GemsLieOnTheTrailAsACurrencyOrAsAThingToMerge(bool isThing, GameRewardType kind) =>
        Assert.Equal(
            kind,
            new EndlessTreasureItem
            {
                SetId = (int)CollectableType.Gem,
                Level = 2,
                ForceAsItem = isThing,
            }
                .ToPrize()
                .Kind
        );

    [Fact]
    public void OnlyWhatIsRepeatedDecidesWhetherATrailIsFreeForEver()
    {
        var (paid, free) = (new EndlessTreasureOfferData { ProductId = "endless_1" }, new EndlessTreasureOfferData { ProductId = "FREE" });
        var layout = new EndlessLayout([paid, free, free, free], Block: 3);
        Assert.Equal((true, false), (layout.IsFreeForEver(startsOver: false), layout.IsFreeForEver(startsOver: true)));
    }

    [Theory]
    [InlineData(false, 10, 11)]
    [InlineData(true, 1, 2)]
    public void BehindTheLastStepComesTheLastBlockAgainOrTheFirstStep(bool startsOver, params int[] steps)
    {
        var layout = EndlessLayout.Standard(Shipped);
        Assert.Equal(steps, steps.Select((_, place) => layout.StepAt(layout.Steps, layout.Steps.Count + place, startsOver).Id));
    }

    /// <summary>Otherwise whoever shortens the lists opens a fountain of gifts.</summary>
    [Theory]
    [InlineData(2, true)]
    [InlineData(3, true)]
    [InlineData(6, false)]
    public void A_trail_without_a_price_ends(int steps, bool ends)
    {
        var layout = EndlessLayout.Standard(new() { EndlessOfferDataList = Shipped.EndlessOfferDataList![..steps] });
        int index = 0;
        for (int step = 0; step < 12; step++)
            index = layout.Advance(index, Packages, [103], startsOver: false);
        Assert.Equal(ends, layout.IsFreeForEver(startsOver: false));
        Assert.Equal(ends, index >= layout.Steps.Count);
    }

    [Fact]
    public void Gifts_are_taken_and_a_paid_step_leads_on_also_after_a_restart()
    {
        using var game = Return();
        Assert.True(game.ComeHomeTo<EndlessTreasureUIController>());
        var claims = new Heard<ReportEvent.EndlessOfferClaim>();
        HashSet<EndlessOfferController> ticked = [];
        game.AfterFrame = () =>
        {
            ticked.UnionWith(Node.Root.GetAllInChildren<EndlessOfferController>(activeOnly: true).Where(card => card.Tick.Active));
            // Only what can still be taken shines.
            Assert.DoesNotContain(ticked, card => card.Light.Active || card.PurchaseButton.Node.Active);
        };

        for (int gift = 1; gift <= 3; gift++)
        {
            Take(game);
            Assert.Equal(gift, EndlessTreasureOfferHandler.Current!.EndlessIndex);
        }

        var paid = EndlessTreasureOfferHandler.Current!.GetStep(0)!;
        Assert.Equal("101", paid.ProductId);
        Take(game);
        game.TakeFromStore();
        game.StepUntil(() => game.PopupName == nameof(PurchaseCompletePopup) && game.TakesInput);
        game.Tap("PurchaseCompletePopup/ContinueButton");
        game.StepUntil(() => game.PopupName == nameof(EndlessTreasureUIController) && game.TakesInput);
        game.Step(3);
        Assert.Equal(4, EndlessTreasureOfferHandler.Current!.EndlessIndex);
        Assert.Equal(4, ticked.Count);
        Assert.Equal([(1, 1), (2, 1), (3, 1), (4, 0)], claims.Select(claim => (claim.OfferID, claim.IsFree)));
        game.PressKey(Key.Escape);
        game.Step(5);
        Assert.Equal(game.User.Gem, int.Parse(BaseCollectableController.OnScreen!.GemText.Text));
        game.Reopen(3600);
        Assert.Equal(4, EndlessTreasureOfferHandler.Current!.EndlessIndex);
    }

    /// <summary>A worn button, or a frame that took long.</summary>
    [Fact]
    public void Two_clicks_within_a_frame_take_one_gift()
    {
        using var game = Return();
        Assert.True(game.ComeHomeTo<EndlessTreasureUIController>());
        game.StepUntil(() => game.TakesInput);
        game.Step(0.5f);
        var place = game.Locate("Places/PurchaseButton");
        foreach (var action in new[] { PointerAction.Press, PointerAction.Release, PointerAction.Press, PointerAction.Release })
            Pointer.Queue(action, place);
        game.Step(3);
        Assert.Equal(1, EndlessTreasureOfferHandler.Current!.EndlessIndex);
    }

    [Fact]
    public void A_gift_of_the_other_trail_is_paid_once_too()
    {
        using var game = Return();
        Assert.True(game.ComeHomeTo<EndlessTreasureUIController>());
        Take(game);
        game.Reopen((EndlessTreasureOfferHandler.Current!.CycleEnd - DateUtils.CurrentMillisecond()) / 1000 + 60);
        // It is laid in its own way, whatever the first one was like.
        Assert.Equal(
            Shipped.FashionOfferDataList!.Take(10).Select(step => (step.Id, step.ProductId)),
            Enumerable
                .Range(0, 10)
                .Select(place => EndlessTreasureOfferHandler.Current.GetStep(place)!)
                .Select(step => (step.Id, step.ProductId))
        );
        Assert.True(game.ComeHomeTo<EndlessTreasureUIController>());
        Take(game);
        game.Reopen(60);
        Assert.Equal((true, 1), (EndlessTreasureOfferHandler.Current!.IsFashionActive, EndlessTreasureOfferHandler.Current.EndlessIndex));
        // Nor again by a clock that goes to and fro.
        double left = (EndlessTreasureOfferHandler.Current.CycleEnd - DateUtils.CurrentMillisecond()) / 1000 + 60;
        foreach (var seconds in new[] { left, -left })
        {
            game.MoveClock(seconds);
            game.Step(0.5f);
        }
        Assert.Equal((true, 1), (EndlessTreasureOfferHandler.Current.IsFashionActive, EndlessTreasureOfferHandler.Current.EndlessIndex));
    }

    /// <summary>The clock goes to and fro, and each time they lie before the first step of the trail that she meets there.</summary>
    [Fact]
    public void TheGiftsOfABoughtStepLeadPastNoStepOfAnotherTrail()
    {
        using var game = Return();
        game.ComeHomeTo(() => false);
        var trail = EndlessTreasureOfferHandler.Current!;
        game.MoveClock((trail.CycleEnd - DateUtils.CurrentMillisecond()) / 1000 + 60);
        game.Step(0.5f);
        game.User.EndlessTreasureFashionIndex = 3;
        PurchaseButton.Buy(IAPController.GetIAPConfig().GetPackageByID("endless_1")!);
        game.TakeFromStore();
        game.ListenFor(() => false);
        foreach (var days in new[] { -3, 3, -3 })
        {
            game.MoveClock(days * 86400);
            game.Step(0.5f);
        }
        Assert.Equal((false, 5, -5), (trail.IsFashionActive, game.User.EndlessTreasureGifts!.Count, trail.EndlessIndex));
    }

    [Fact]
    public void A_step_paid_for_before_a_crash_is_taken_as_soon_as_the_trail_can_open()
    {
        using var game = Return();
        Assert.True(game.ComeHomeTo<EndlessTreasureUIController>());
        for (int gift = 1; gift <= 3; gift++)
            Take(game);
        Take(game);
        game.TakeFromStore();
        game.Step(0.1f);
        game.Kill();
        game.Start();
        game.StepUntil(() => game.PopupName == nameof(PurchaseCompletePopup) && game.TakesInput);
        game.Tap("PurchaseCompletePopup/ContinueButton");
        game.Step(5);
        if (game.ScreenName == "board")
            game.Tap("HomeButton");
        game.StepUntil(() => game.PopupName == nameof(EndlessTreasureUIController));
        Assert.Equal(4, EndlessTreasureOfferHandler.Current!.EndlessIndex);
        Assert.Equal("101", $"{FirstCard().Package?.ID}");
        game.Step(3);
        Assert.Null(FirstCard().Package);

        static EndlessOfferController FirstCard() =>
            PopupManager.GetActivePopup<EndlessTreasureUIController>()!.Places[0].GetInChildren<EndlessOfferController>()!;
    }

    [Fact]
    public void The_trail_closes_with_its_cycle_and_gives_nothing_of_the_next()
    {
        using var game = Return();
        Assert.True(game.ComeHomeTo<EndlessTreasureUIController>());
        Take(game);
        var (coins, energy) = (game.User.Coin, game.User.Energy);
        game.MoveClock((EndlessTreasureOfferHandler.Current!.CycleEnd - DateUtils.CurrentMillisecond()) / 1000 + 1);
        game.Tap("Places/PurchaseButton");
        game.Step(3);
        Assert.False(PopupManager.IsPopupActive<EndlessTreasureUIController>());
        Assert.Equal((0, coins, energy), (EndlessTreasureOfferHandler.Current.EndlessIndex, game.User.Coin, game.User.Energy));
    }

    /// <summary>Also if she has walked on meanwhile: then she has paid for that step before.</summary>
    [Theory]
    [InlineData(3)]
    [InlineData(6)]
    public void What_a_step_opens_comes_also_if_the_trail_ends_while_the_store_is_open(int place)
    {
        using var game = Return();
        game.ComeHomeTo(() => false);
        game.User.EndlessTreasureIndex = 3;
        PurchaseButton.Buy(IAPController.GetIAPConfig().GetPackageByID("endless_1")!);
        game.Step(1);
        game.User.EndlessTreasureIndex = place;
        // By today's calendar it would have been the other trail.
        EndlessTreasureFeature.Config.Value.StartTimeMs -= EndlessTreasureFeature.Config.Value.DurationMs;
        game.MoveClock((EndlessTreasureOfferHandler.Current!.CycleEnd - DateUtils.CurrentMillisecond()) / 1000 + 1);
        game.Step(1);
        Assert.Equal(0, game.User.EndlessTreasureIndex);
        game.TakeFromStore();
        game.StepUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        Assert.Equal(["70"], game.Journal!.Take("energy_get").Select(paid => $"{paid["amount"]}"));
    }

    /// <summary>She may have walked on in another way while the store was open, or walk another trail by now.</summary>
    [Theory]
    [InlineData(false, 3, 4)]
    [InlineData(false, 5, 5)]
    [InlineData(true, 3, 3)]
    public void An_order_leads_on_only_from_the_step_at_which_it_was_given(bool isNextTrail, int place, int placeAfter)
    {
        using var game = Return();
        game.ComeHomeTo(() => false);
        var trail = EndlessTreasureOfferHandler.Current!;
        game.User.EndlessTreasureIndex = 3;
        PurchaseButton.Buy(IAPController.GetIAPConfig().GetPackageByID("endless_1")!);
        game.Step(1);
        if (isNextTrail)
            game.MoveClock((trail.CycleEnd - DateUtils.CurrentMillisecond()) / 1000 + 1);
        game.Step(1);
        Assert.Equal(isNextTrail, trail.IsFashionActive);
        if (isNextTrail)
            game.User.EndlessTreasureFashionIndex = place;
        else
            game.User.EndlessTreasureIndex = place;
        game.TakeFromStore();
        game.StepUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        Assert.Equal(placeAfter, trail.EndlessIndex);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_a_paid_step_has_opened_is_handed_over_when_the_trail_ends(bool isAway)
    {
        using var game = Return();
        game.ComeHomeTo(() => false);
        var trail = EndlessTreasureOfferHandler.Current!;
        Assert.False(trail.IsFashionActive);
        game.User.EndlessTreasureIndex = 3;
        // All that it opens may add up to a single prize.
        if (!isAway)
            trail.GetStep(2)!.Items.RemoveAll(thing => thing.SetId != (int)CollectableType.Energy);
        PurchaseButton.Buy(IAPController.GetIAPConfig().GetPackageByID("endless_1")!);
        game.TakeFromStore();
        game.ListenFor(() => false);
        var left = (trail.CycleEnd - DateUtils.CurrentMillisecond()) / 1000 + 1;
        if (isAway)
            game.Reopen(left);
        else
            game.MoveClock(left);

        Assert.True(game.ListenFor(() => IsHandedWhatSheForgot(game)));
        game.ListenFor(() => false);
        game.Reopen(-left);
        game.Reopen(left);
        game.ComeHomeTo(() => false);
        Assert.Equal(
            ["50", "20"],
            game.Journal!.Take("energy_get").Where(paid => $"{paid["trigger"]}" == "endless_treasure").Select(paid => $"{paid["amount"]}")
        );
    }

    [Fact]
    public void A_step_with_a_price_that_the_game_does_not_know_gives_nothing_away()
    {
        using var game = Return();
        foreach (
            var step in EndlessTreasureFeature.Config.Value.EndlessOfferDataList!.Concat(
                EndlessTreasureFeature.Config.Value.FashionOfferDataList!
            )
        )
            step.ProductId = "9999";
        game.ComeHomeTo(() => false);
        PopupManager.Open<EndlessTreasureUIController>(popup => popup.Initialize(), EndlessTreasureOfferHandler.Current!.PopupView);
        game.Step(1);
        Assert.Contains($"“{LocalizedTexts.Get("key_notready")}”", Echo.Of(game, () => Take(game)));
        Assert.Equal(0, EndlessTreasureOfferHandler.Current!.EndlessIndex);
    }

    /// <summary>She is on a trail that was laid before.</summary>
    [Theory]
    [InlineData(false, "101")]
    [InlineData(true, null)]
    public void NobodyIsBarredByAStepThatIsNoLongerSoldAndWhatHasNoPriceEnds(bool isFree, string? next)
    {
        using var game = Return();
        game.ComeHomeTo(() => false);
        var steps = Shipped.EndlessOfferDataList!;
        if (isFree)
            steps = steps[..3];
        else
            steps[3].ProductId = "9999";
        (game.User.EndlessTreasureIndex, game.User.EndlessTreasureSteps) = (3, steps);
        game.User.SaveBoard();
        game.Reopen();
        var trail = EndlessTreasureOfferHandler.Current!;
        Assert.Equal((next, next != null), (trail.GetStep(0)?.ProductId, trail.IsActive));
    }

    [Fact]
    public void ATrailWithoutAPriceClosesWithItsLastGift()
    {
        using var game = Return();
        var config = EndlessTreasureFeature.Config.Value;
        config.EndlessOfferDataList = config.EndlessOfferDataList![..3];
        EndlessTreasureOfferHandler.Current!.LoadEndlessTreasureData();
        Assert.True(game.ComeHomeTo<EndlessTreasureUIController>());
        for (int gift = 1; gift <= 3; gift++)
            Take(game);
        game.Step(3);
        Assert.Equal(
            (false, false),
            (PopupManager.IsPopupActive<EndlessTreasureUIController>(), EndlessTreasureOfferHandler.Current.IsActive)
        );

        // The next one has a day of its own on which it begins.
        game.MoveClock(4 * 86_400);
        game.Step(1);
        Assert.True(EndlessTreasureOfferHandler.Current.IsActive);
        double left = (EndlessTreasureOfferHandler.Current.CycleEnd - DateUtils.CurrentMillisecond()) / 1000 + 1;
        config.StartTimeMs = EndlessTreasureOfferHandler.Current.CycleEnd + 60_000;
        Assert.True(EndlessTreasureOfferHandler.Current.IsActive);
        game.MoveClock(left);
        game.Step(1);
        Assert.False(EndlessTreasureOfferHandler.Current.IsActive);
    }

    [Fact]
    public void Each_trail_opens_by_itself_once()
    {
        using var game = Return();
        Assert.True(game.ComeHomeTo<EndlessTreasureUIController>());
        game.Reopen(3600);
        Assert.False(game.ComeHomeTo<EndlessTreasureUIController>());
        // Who has met it keeps it, whatever level is asked of others by now.
        game.User.Level = EndlessTreasureFeature.Config.Value.StartLevel - 1;
        Assert.True(EndlessTreasureOfferHandler.Current!.IsActive);
        game.Reopen((EndlessTreasureOfferHandler.Current.CycleEnd - DateUtils.CurrentMillisecond()) / 1000 + 60);
        Assert.True(game.ComeHomeTo<EndlessTreasureUIController>());
        game.Reopen(24 * 3600);
        Assert.Equal((true, false), (EndlessTreasureOfferHandler.Current.HasFreePackage(), game.ComeHomeTo<EndlessTreasureUIController>()));
    }

    [Fact]
    public void Unlimited_energy_can_be_bought_and_begins_to_run_when_it_has_flown()
    {
        using var game = Return();
        var trail = EndlessTreasureOfferHandler.Current!;
        trail.FindStep(101)!.UnlimitedEnergy = new() { Level = 1 };
        game.User.EndlessTreasureIndex = game.User.EndlessTreasureFashionIndex = 3;
        PurchaseButton.Buy(IAPController.GetIAPConfig().GetPackageByID("endless_1")!);
        game.TakeFromStore();
        game.StepUntil(() => game.PopupName == nameof(PurchaseCompletePopup) && game.TakesInput);
        game.Step(1);
        Assert.True(game.User.UnlimitedEnergyEntity.Active);
        Assert.True(game.Master.UnlimitedEnergyCountdownPaused);
        game.PressKey(Key.Escape);
        game.Step(1);
        game.Step(5);
        Assert.False(game.Master.UnlimitedEnergyCountdownPaused);
    }

    /// <summary>A player for whom the trail has just been laid.</summary>
    private static HeadlessGame Return()
    {
        var game = new HeadlessGame(developer: true);
        game.KeepJournal();
        HeadlessEngine.AlsoRun("EndlessTreasure");
        game.ReturnAt(12);
        return game;
    }

    private static bool IsHandedWhatSheForgot(HeadlessGame game) =>
        game.PopupName == nameof(RewardsShowAreaPopup)
        && HeadlessEngine.Visible("TitleText")?.Get<Label>()!.Text == LocalizedTexts.Get("key_offer_gifts_arrive");

    private static void Take(HeadlessGame game)
    {
        game.StepUntil(() => game.TakesInput);
        game.Step(0.5f);
        game.Tap("Places/PurchaseButton");
        game.Step(3);
    }
}
