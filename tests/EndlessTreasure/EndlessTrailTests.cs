/*
 * Checks the endless trail of free and paid steps, from the pure calculation of cycles and steps
 * up to whole sessions in a headless game. The first tests call EndlessTreasureLayout and
 * GetNextCycle directly with the shipped configuration or small lists. The others get a game from
 * Return, collect steps with Take or set the saved index themselves, and then move the clock,
 * restart or crash the game. Two trails take turns, each with its own saved index, and
 * EndlessTreasureHandler.Current tells which one runs and which step is open. Purchases take two
 * calls, one that starts the order and ConfirmPurchase, and several tests change the state in
 * between.
 */
namespace Tests.EndlessTreasureTests;

/// <summary>Where the trail leads.</summary>
public class EndlessTrailTests
{
    /// <summary>
    /// Package numbers as GetStepsForPlayer and GetNextIndex expect them. A paid step holds the
    /// same number as text in ProductId, which is why Walk can parse it and add it to the history.
    /// </summary>
    private static readonly int[] Packages = [101, 102, 103];

    private static EndlessTreasureConfig Shipped => Assets.ReadJson<EndlessTreasureConfig>("defaults/default_endless_config.json");

    /// <summary>
    /// The cases use 1000 as the end of the first cycle and 500 as the length of those that follow.
    /// The moment 1500 still belongs to the cycle that ends at 1500, and 1501 opens the one that
    /// ends at 2000. Times before 1000 count to the first cycle, and the flag flips from one cycle
    /// to the next.
    /// </summary>
    [Theory]
    [InlineData(0L, 1000L, true)]
    [InlineData(1000L, 1000L, true)]
    [InlineData(1001L, 1500L, false)]
    [InlineData(1500L, 1500L, false)]
    [InlineData(1501L, 2000L, true)]
    [InlineData(2001L, 2500L, false)]
    public void A_cycle_includes_its_last_moment_and_the_layouts_take_turns(long now, long end, bool isOdd) =>
        Assert.Equal((end, isOdd), EndlessTreasureHandler.GetNextCycle(now, 1000, 500));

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
        var layout = new EndlessTreasureLayout(block == 3 ? Shipped.EndlessOfferDataList! : Shipped.FashionOfferDataList!, block);
        // One walk calculates its steps once, the other anew before every step, as after a
        // restart. Both must agree over 40 steps, whatever was bought before. They must begin with
        // exactly three gifts, and their last paid step must sell 103, even for those who already
        // own it.
        var walked = Walk(restarts: false);
        Assert.Equal(walked, Walk(restarts: true));
        Assert.Equal(3, walked.TakeWhile(step => step == EndlessTreasureLayout.FreePackageID).Count());
        Assert.Equal("103", walked.Last(step => step != EndlessTreasureLayout.FreePackageID));

        List<string> Walk(bool restarts)
        {
            // The 7 is not among the packages, so every history also contains a purchase that has
            // nothing to do with the trail.
            List<int> history = [7, .. bought];
            int index = 0;
            var trail = layout.GetStepsForPlayer(index, Packages, history);
            List<string> way = [];
            while (way.Count < 40)
            {
                if (restarts)
                    trail = layout.GetStepsForPlayer(index, Packages, history);
                string product = layout.GetStepAt(trail, index, startsOver: false).ProductId;
                way.Add(product);
                // A purchase enters the history before the next index is asked for, because
                // GetNextIndex and the next GetStepsForPlayer both receive this list.
                if (product != EndlessTreasureLayout.FreePackageID)
                    history.Add(int.Parse(product));
                index = layout.GetNextIndex(index, Packages, history, startsOver: false);
            }

            return way;
        }
    }

    [Fact]
    public void WhoeverBoughtWhatThisTrailDoesNotSellWalksItFromItsBeginning()
    {
        var layout = EndlessTreasureLayout.CreateStandard(Shipped);
        // The history contains 101 as well as 104, and the player still gets all steps in their
        // configured order.
        Assert.Equal(layout.Steps, layout.GetStepsForPlayer(0, [.. Packages, 104], [101, 104]));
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
                .ToRewardEntry()
                .Kind
        );

    [Fact]
    public void OnlyWhatIsRepeatedDecidesWhetherATrailIsFreeForEver()
    {
        var (paid, free) = (new EndlessTreasureOfferData { ProductId = "endless_1" }, new EndlessTreasureOfferData { ProductId = "FREE" });
        // The last block of three holds only gifts, so repeating it is free. Starting over repeats
        // all four steps, and the first of them has a price.
        var layout = new EndlessTreasureLayout([paid, free, free, free], BlockSize: 3);
        Assert.Equal((true, false), (layout.AreRepeatedStepsFree(startsOver: false), layout.AreRepeatedStepsFree(startsOver: true)));
    }

    [Theory]
    [InlineData(false, 10, 11)]
    [InlineData(true, 1, 2)]
    public void BehindTheLastStepComesTheLastBlockAgainOrTheFirstStep(bool startsOver, params int[] steps)
    {
        var layout = EndlessTreasureLayout.CreateStandard(Shipped);
        // Only the number of expected IDs matters for the positions: the first is compared with
        // the step directly behind the end of the list, the second with the one after it.
        Assert.Equal(steps, steps.Select((_, place) => layout.GetStepAt(layout.Steps, layout.Steps.Count + place, startsOver).Id));
    }

    /// <summary>Otherwise whoever shortens the lists opens a fountain of gifts.</summary>
    [Theory]
    [InlineData(2, true)]
    [InlineData(3, true)]
    [InlineData(6, false)]
    public void A_trail_without_a_price_ends(int steps, bool ends)
    {
        // The first three shipped steps are gifts, so a list cut to 2 or 3 steps has no price and
        // the index runs past its end. With 6 steps a paid one is included, and after 12 moves the
        // index still lies within the list.
        var layout = EndlessTreasureLayout.CreateStandard(new() { EndlessOfferDataList = Shipped.EndlessOfferDataList![..steps] });
        int index = 0;
        for (int step = 0; step < 12; step++)
            index = layout.GetNextIndex(index, Packages, [103], startsOver: false);
        Assert.Equal(ends, layout.AreRepeatedStepsFree(startsOver: false));
        Assert.Equal(ends, index >= layout.Steps.Count);
    }

    [Fact]
    public void Gifts_are_taken_and_a_paid_step_leads_on_also_after_a_restart()
    {
        using var game = Return();
        Assert.True(game.ComeHomeTo<EndlessTreasurePopup>());
        var claims = new Heard<ReportEvents.EndlessOfferClaimed>();
        HashSet<EndlessTreasureStepCard> ticked = [];
        // Runs after every frame. The set keeps each card that has ever shown its check mark, so a
        // card that lights up or offers its button again later fails the test, even if that lasts
        // only one frame.
        game.FrameCompleted = () =>
        {
            ticked.UnionWith(
                Node.Root.GetComponentsInChildren<EndlessTreasureStepCard>(activeOnly: true).Where(card => card.CheckMark.Active)
            );
            // Only what can still be taken shines.
            Assert.DoesNotContain(ticked, card => card.OpenStepGlow.Active || card.PurchaseButton.Node.Active);
        };

        for (int gift = 1; gift <= 3; gift++)
        {
            Take(game);
            Assert.Equal(gift, EndlessTreasureHandler.Current!.OpenStepIndex);
        }

        // GetStep counts from the open step, not from the beginning: after three gifts, GetStep(0)
        // is the fourth step, the first with a price.
        var paid = EndlessTreasureHandler.Current!.GetStep(0)!;
        Assert.Equal("101", paid.ProductId);
        // On a paid step, Take only opens the order. The step counts after ConfirmPurchase, and
        // the trail is back in front once the popup that confirms the purchase has been closed.
        Take(game);
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup) && game.AcceptsInput);
        game.Tap("PurchaseCompletePopup/ContinueButton");
        game.RunUntil(() => game.PopupName == nameof(EndlessTreasurePopup) && game.AcceptsInput);
        game.RunFor(3);
        Assert.Equal(4, EndlessTreasureHandler.Current!.OpenStepIndex);
        Assert.Equal(4, ticked.Count);
        // Three gifts are reported with 1 as IsFree and the paid step with 0, each exactly once
        // and in order.
        Assert.Equal([(1, 1), (2, 1), (3, 1), (4, 0)], claims.Select(claim => (claim.OfferID, claim.IsFree)));
        game.PressKey(Key.Escape);
        game.RunFor(5);
        Assert.Equal(game.User.Gem, int.Parse(TopBarController.CurrentTopBar!.GemText.Text));
        game.Restart(3600);
        Assert.Equal(4, EndlessTreasureHandler.Current!.OpenStepIndex);
    }

    /// <summary>A worn button, or a frame that took long.</summary>
    [Fact]
    public void Two_clicks_within_a_frame_take_one_gift()
    {
        using var game = Return();
        Assert.True(game.ComeHomeTo<EndlessTreasurePopup>());
        game.RunUntil(() => game.AcceptsInput);
        game.RunFor(0.5f);
        var place = game.GetScreenPosition("CardSlots/PurchaseButton");
        // No frame runs between these four actions, so both clicks are waiting when RunFor begins.
        // The index must then be 1 and not 2.
        foreach (var action in new[] { PointerAction.Press, PointerAction.Release, PointerAction.Press, PointerAction.Release })
            Pointer.QueueAction(action, place);
        game.RunFor(3);
        Assert.Equal(1, EndlessTreasureHandler.Current!.OpenStepIndex);
    }

    [Fact]
    public void A_gift_of_the_other_trail_is_paid_once_too()
    {
        using var game = Return();
        Assert.True(game.ComeHomeTo<EndlessTreasurePopup>());
        Take(game);
        // The cycle's end is in milliseconds and Restart takes seconds. If 90,000 ms are left, the
        // game restarts 90 + 60 = 150 seconds later, one minute into the next cycle.
        game.Restart((EndlessTreasureHandler.Current!.CycleEndMs - DateUtils.GetCurrentMilliseconds()) / 1000 + 60);
        // It is laid in its own way, whatever the first one was like.
        Assert.Equal(
            Shipped.FashionOfferDataList!.Take(10).Select(step => (step.Id, step.ProductId)),
            Enumerable
                .Range(0, 10)
                .Select(place => EndlessTreasureHandler.Current.GetStep(place)!)
                .Select(step => (step.Id, step.ProductId))
        );
        Assert.True(game.ComeHomeTo<EndlessTreasurePopup>());
        Take(game);
        game.Restart(60);
        Assert.Equal((true, 1), (EndlessTreasureHandler.Current!.IsFashionTrail, EndlessTreasureHandler.Current.OpenStepIndex));
        // Nor again by a clock that goes to and fro.
        double left = (EndlessTreasureHandler.Current.CycleEndMs - DateUtils.GetCurrentMilliseconds()) / 1000 + 60;
        // The clock passes the end of this cycle and returns by the same amount. The trail must
        // come back with its index at 1, or the gift could be taken a second time.
        foreach (var seconds in new[] { left, -left })
        {
            game.ShiftClock(seconds);
            game.RunFor(0.5f);
        }
        Assert.Equal((true, 1), (EndlessTreasureHandler.Current.IsFashionTrail, EndlessTreasureHandler.Current.OpenStepIndex));
    }

    /// <summary>The clock goes to and fro, and each time they lie before the first step of the trail that she meets there.</summary>
    [Fact]
    public void TheGiftsOfABoughtStepLeadPastNoStepOfAnotherTrail()
    {
        using var game = Return();
        game.ComeHomeTo(() => false);
        var trail = EndlessTreasureHandler.Current!;
        game.ShiftClock((trail.CycleEndMs - DateUtils.GetCurrentMilliseconds()) / 1000 + 60);
        game.RunFor(0.5f);
        // Index 3 is the fourth step, at which the package endless_1 is sold. The order is
        // therefore given on the second trail, and its gifts are still waiting when the clock
        // moves.
        game.User.EndlessTreasureFashionIndex = 3;
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId("endless_1")!);
        game.ConfirmPurchase();
        game.ListenFor(() => false);
        foreach (var days in new[] { -3, 3, -3 })
        {
            game.ShiftClock(days * 86400);
            game.RunFor(0.5f);
        }
        // The five waiting gifts occupy the positions -5 to -1 of whichever trail is running. Once
        // they are taken, the index is 0, and so the other trail begins with its own first step.
        Assert.Equal((false, 5, -5), (trail.IsFashionTrail, game.User.EndlessTreasureGifts!.Count, trail.OpenStepIndex));
    }

    [Fact]
    public void A_step_paid_for_before_a_crash_is_taken_as_soon_as_the_trail_can_open()
    {
        using var game = Return();
        Assert.True(game.ComeHomeTo<EndlessTreasurePopup>());
        for (int gift = 1; gift <= 3; gift++)
            Take(game);
        Take(game);
        game.ConfirmPurchase();
        // The crash comes after the payment but before the player has closed the popup that
        // confirms it. After the start, this popup must appear by itself.
        game.RunFor(0.1f);
        game.SimulateCrash();
        game.Start();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup) && game.AcceptsInput);
        game.Tap("PurchaseCompletePopup/ContinueButton");
        game.RunFor(5);
        if (game.ScreenName == "board")
            game.Tap("HomeButton");
        game.RunUntil(() => game.PopupName == nameof(EndlessTreasurePopup));
        // The saved index is already 4 when the popup opens, while the first card still shows the
        // paid step. Only during the next three seconds does that card give way to a step without
        // a package.
        Assert.Equal(4, EndlessTreasureHandler.Current!.OpenStepIndex);
        Assert.Equal("101", $"{FirstCard().Package?.ID}");
        game.RunFor(3);
        Assert.Null(FirstCard().Package);

        static EndlessTreasureStepCard FirstCard() =>
            PopupManager.FindActivePopup<EndlessTreasurePopup>()!.CardSlots[0].GetComponentInChildren<EndlessTreasureStepCard>()!;
    }

    [Fact]
    public void The_trail_closes_with_its_cycle_and_gives_nothing_of_the_next()
    {
        using var game = Return();
        Assert.True(game.ComeHomeTo<EndlessTreasurePopup>());
        Take(game);
        var (coins, energy) = (game.User.Coin, game.User.Energy);
        // One second after the end, the popup of the old cycle is still there to be tapped. The
        // tap must neither pay out coins or energy nor move the new cycle's index away from 0.
        game.ShiftClock((EndlessTreasureHandler.Current!.CycleEndMs - DateUtils.GetCurrentMilliseconds()) / 1000 + 1);
        game.Tap("CardSlots/PurchaseButton");
        game.RunFor(3);
        Assert.False(PopupManager.IsPopupActive<EndlessTreasurePopup>());
        Assert.Equal((0, coins, energy), (EndlessTreasureHandler.Current.OpenStepIndex, game.User.Coin, game.User.Energy));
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
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId("endless_1")!);
        game.RunFor(1);
        game.User.EndlessTreasureIndex = place;
        // By today's calendar it would have been the other trail.
        EndlessTreasureFeature.Config.Value.StartTimeMs -= EndlessTreasureFeature.Config.Value.DurationMs;
        game.ShiftClock((EndlessTreasureHandler.Current!.CycleEndMs - DateUtils.GetCurrentMilliseconds()) / 1000 + 1);
        game.RunFor(1);
        Assert.Equal(0, game.User.EndlessTreasureIndex);
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        // One entry of 70 is expected in both cases, although the index was set back to 0 by the
        // new cycle before the payment was confirmed.
        Assert.Equal(["70"], game.Journal!.TakeNewEntries("energy_get").Select(paid => $"{paid["amount"]}"));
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
        var trail = EndlessTreasureHandler.Current!;
        game.User.EndlessTreasureIndex = 3;
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId("endless_1")!);
        game.RunFor(1);
        if (isNextTrail)
            game.ShiftClock((trail.CycleEndMs - DateUtils.GetCurrentMilliseconds()) / 1000 + 1);
        game.RunFor(1);
        // Makes sure that the clock has really led to the other trail before its index is set. The
        // order was given at step 3 of the first trail: if she is still there, it leads to 4. If
        // she stands at 5, or at 3 of the other trail, the index stays.
        Assert.Equal(isNextTrail, trail.IsFashionTrail);
        if (isNextTrail)
            game.User.EndlessTreasureFashionIndex = place;
        else
            game.User.EndlessTreasureIndex = place;
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        Assert.Equal(placeAfter, trail.OpenStepIndex);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_a_paid_step_has_opened_is_handed_over_when_the_trail_ends(bool isAway)
    {
        using var game = Return();
        game.ComeHomeTo(() => false);
        var trail = EndlessTreasureHandler.Current!;
        Assert.False(trail.IsFashionTrail);
        game.User.EndlessTreasureIndex = 3;
        // All that it opens may add up to a single prize.
        if (!isAway)
            trail.GetStep(2)!.Items.RemoveAll(thing => thing.SetId != (int)CollectableType.Energy);
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId("endless_1")!);
        game.ConfirmPurchase();
        game.ListenFor(() => false);
        var left = (trail.CycleEndMs - DateUtils.GetCurrentMilliseconds()) / 1000 + 1;
        // The trail ends once while the game is closed and once while it is running, and the gifts
        // must arrive either way.
        if (isAway)
            game.Restart(left);
        else
            game.ShiftClock(left);

        Assert.True(game.ListenFor(() => IsHandedWhatSheForgot(game)));
        game.ListenFor(() => false);
        // Goes back into the old cycle and forward again. The journal must still contain just the
        // two payments of 50 and 20, so nothing is handed over twice.
        game.Restart(-left);
        game.Restart(left);
        game.ComeHomeTo(() => false);
        Assert.Equal(
            ["50", "20"],
            game.Journal!.TakeNewEntries("energy_get")
                .Where(paid => $"{paid["trigger"]}" == "endless_treasure")
                .Select(paid => $"{paid["amount"]}")
        );
    }

    [Fact]
    public void A_step_with_a_price_that_the_game_does_not_know_gives_nothing_away()
    {
        using var game = Return();
        // Both lists are changed, gifts included, so that the first step has an unknown price
        // whichever trail is running.
        foreach (
            var step in EndlessTreasureFeature.Config.Value.EndlessOfferDataList!.Concat(
                EndlessTreasureFeature.Config.Value.FashionOfferDataList!
            )
        )
            step.ProductId = "9999";
        game.ComeHomeTo(() => false);
        PopupManager.Open<EndlessTreasurePopup>(popup => popup.Initialize(), EndlessTreasureHandler.Current!.PopupViewName);
        game.RunFor(1);
        // Echo puts the text of a toast in curly quotes, so the expected text needs them as well.
        // The index must stay at 0 afterwards.
        Assert.Contains($"“{LocalizedTexts.Get("key_notready")}”", Echo.Of(game, () => Take(game)));
        Assert.Equal(0, EndlessTreasureHandler.Current!.OpenStepIndex);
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
        game.Restart();
        var trail = EndlessTreasureHandler.Current!;
        Assert.Equal((next, next != null), (trail.GetStep(0)?.ProductId, trail.IsActive));
    }

    [Fact]
    public void ATrailWithoutAPriceClosesWithItsLastGift()
    {
        using var game = Return();
        var config = EndlessTreasureFeature.Config.Value;
        // Only the three gifts are left, so the trail has nothing to repeat and must close after
        // the third.
        config.EndlessOfferDataList = config.EndlessOfferDataList![..3];
        EndlessTreasureHandler.Current!.StartNewCycleIfDue();
        Assert.True(game.ComeHomeTo<EndlessTreasurePopup>());
        for (int gift = 1; gift <= 3; gift++)
            Take(game);
        game.RunFor(3);
        Assert.Equal((false, false), (PopupManager.IsPopupActive<EndlessTreasurePopup>(), EndlessTreasureHandler.Current.IsActive));

        // The next one has a day of its own on which it begins.
        game.ShiftClock(4 * 86_400);
        game.RunFor(1);
        Assert.True(EndlessTreasureHandler.Current.IsActive);
        double left = (EndlessTreasureHandler.Current.CycleEndMs - DateUtils.GetCurrentMilliseconds()) / 1000 + 1;
        // The next cycle is set to begin 60 seconds after the running one ends, which must not
        // disturb the running one. The clock then stops one second after that end, in the gap
        // between the two, where no trail may be active.
        config.StartTimeMs = EndlessTreasureHandler.Current.CycleEndMs + 60_000;
        Assert.True(EndlessTreasureHandler.Current.IsActive);
        game.ShiftClock(left);
        game.RunFor(1);
        Assert.False(EndlessTreasureHandler.Current.IsActive);
    }

    [Fact]
    public void Each_trail_opens_by_itself_once()
    {
        using var game = Return();
        Assert.True(game.ComeHomeTo<EndlessTreasurePopup>());
        game.Restart(3600);
        Assert.False(game.ComeHomeTo<EndlessTreasurePopup>());
        // Who has met it keeps it, whatever level is asked of others by now.
        game.User.Level = EndlessTreasureFeature.Config.Value.StartLevel - 1;
        Assert.True(EndlessTreasureHandler.Current!.IsActive);
        // The next cycle has a trail of its own, which may open by itself again. A day later it
        // stays closed although a gift is waiting, so a free step alone is no reason to open it.
        game.Restart((EndlessTreasureHandler.Current.CycleEndMs - DateUtils.GetCurrentMilliseconds()) / 1000 + 60);
        Assert.True(game.ComeHomeTo<EndlessTreasurePopup>());
        game.Restart(24 * 3600);
        Assert.Equal((true, false), (EndlessTreasureHandler.Current.IsOpenStepFree(), game.ComeHomeTo<EndlessTreasurePopup>()));
    }

    [Fact]
    public void Unlimited_energy_can_be_bought_and_begins_to_run_when_it_has_flown()
    {
        using var game = Return();
        var trail = EndlessTreasureHandler.Current!;
        trail.FindStepOfPackage(101)!.UnlimitedEnergy = new() { Level = 1 };
        // Both indexes are set, so the paid step is open whichever trail is running.
        game.User.EndlessTreasureIndex = game.User.EndlessTreasureFashionIndex = 3;
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId("endless_1")!);
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup) && game.AcceptsInput);
        game.RunFor(1);
        // The unlimited energy is already active while the popup shows the purchase, but its time
        // stands still. It runs only after the popup has been closed and the following seconds
        // have passed.
        Assert.True(game.User.UnlimitedEnergyEntity.Active);
        Assert.True(game.Master.IsUnlimitedEnergyPaused);
        game.PressKey(Key.Escape);
        game.RunFor(1);
        game.RunFor(5);
        Assert.False(game.Master.IsUnlimitedEnergyPaused);
    }

    /// <summary>A player for whom the trail has just been laid.</summary>
    private static HeadlessGame Return()
    {
        // The caller owns the game and must dispose it. The journal and the feature are switched
        // on before the player returns, because the tests read the journal and the current trail
        // right afterwards.
        var game = new HeadlessGame(isDeveloper: true);
        game.StartReportJournal();
        HeadlessEngine.EnableFeatures("EndlessTreasure");
        game.ReturnAt(12);
        return game;
    }

    /// <summary>
    /// The title is compared too, because the type of the popup alone does not tell which rewards
    /// it shows.
    /// </summary>
    private static bool IsHandedWhatSheForgot(HeadlessGame game) =>
        game.PopupName == nameof(RewardsShowPopup)
        && HeadlessEngine.FindVisibleNode("TitleText")?.GetComponent<Label>()!.Text == LocalizedTexts.Get("key_offer_gifts_arrive");

    /// <summary>
    /// Taps the button of the open step and gives the cards three seconds to move on. For a step
    /// with a price this only starts the order, and the caller has to confirm it.
    /// </summary>
    private static void Take(HeadlessGame game)
    {
        game.RunUntil(() => game.AcceptsInput);
        game.RunFor(0.5f);
        game.Tap("CardSlots/PurchaseButton");
        game.RunFor(3);
    }
}
