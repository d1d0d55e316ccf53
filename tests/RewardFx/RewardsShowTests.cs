namespace Tests.RewardFxTests;

public sealed class ShowTests : RewardGame
{
    private static void Show(string? figure = null, int rewards = 1, Action? closing = null) =>
        RewardsShowOpener.OpenRewardsShow(
            Enumerable.Range(1, rewards).Select(level => RewardEntry.CreateItem(11, 1 + level % 5, level)),
            new() { ChestFigureName = figure },
            closing ?? (() => { })
        );

    [Theory]
    [InlineData(null, 0, 2)]
    [InlineData(null, 4, 1)]
    [InlineData("gift-box", 4, 2)]
    public void A_show_closes_at_its_second_step_and_its_waiting_rewards_fly(string? figure, float patience, int taps)
    {
        int closings = 0;
        User.ChangeGem(9, sendUpdate: false);
        Flights.QueueRewards(RewardEntry.CreateCurrency(Gem, 9));
        Show(figure, closing: () =>
        {
            closings++;
            GrantedRewards.FlyQueuedRewards();
        });
        WaitForShow();
        Game.RunFor(patience);

        for (int tap = 1; tap < taps; tap++)
        {
            TapShow();
            WaitForShow();
        }

        Assert.Equal((0, 1), (closings, Plates.Count));
        Game.RunUntil(() => Flights.WereRewardsDisplayedLongEnough);
        var place = Game.GetScreenPosition("ContinueButton");
        Game.Tap(place);
        Game.Tap(place);
        Game.RunUntil(() => Game.PopupName == "none", 1);
        WaitUntilAllHasLanded();
        Assert.Equal((1, 0), (closings, Plates.Count));
        AssertCountersShowTheRecord();
    }

    /// <summary>There is room for it only where it is alone.</summary>
    [Fact]
    public void A_single_prize_is_named_and_the_first_piece_of_a_chain_called_so()
    {
        foreach (var (prizes, level, isNamed, isFirst) in new[] { (1, 1, true, true), (1, 2, true, false), (2, 1, false, false) })
        {
            var prize = RewardEntry.CreateItem(12, level, 1);
            RewardsShowOpener.OpenRewardsShow(Enumerable.Repeat(prize, prizes), new(), () => { });
            WaitForShow();
            Game.RunFor(3);
            var (name, first) = (Plates[0].NameText, Plates[0].FirstItemOfChainText.Node);
            Assert.Equal((isNamed, isFirst), (name.Node.IsActiveInTree, first.IsActiveInTree));
            if (isNamed)
                Assert.Equal(prize.Name, name.Text);
            TapShow();
            Game.RunUntil(() => Game.PopupName == "none" && Plates.Count == 0);
        }
    }

    [Fact]
    public void Each_kind_of_prize_has_its_size_on_the_plate()
    {
        var sizes = new AnimatedEpisodeCreationData
        {
            SingleUIScaleFactor =
            {
                ["currency_gem"] = 2,
                ["unlimited"] = 3,
                ["11_2"] = 4,
                ["default"] = 5,
            },
        };
        RewardEntry[] prizes =
        [
            RewardEntry.CreateCurrency(Gem, 1),
            RewardEntry.CreateUnlimitedEnergy(60),
            RewardEntry.CreateItem(11, 2, 1),
            RewardEntry.CreateItem(11, 3, 1),
            RewardEntry.CreateCurrency(Coin, 1),
        ];
        Assert.Equal([2, 3, 4, 5, 5], prizes.Select(sizes.GetImageScale));
    }

    [Fact]
    public void A_keepsake_is_shown_beside_the_prizes_and_flies_nowhere()
    {
        var screens = new Heard<ReportEvents.PopupStatusChanged>();
        RewardEntry
            .CreateCurrency(Gem, 5)
            .GrantReward("test")
            .ShowThenFly(new() { DisplayOnlyRewards = [RewardEntry.CreateDisplayOnly(Sprite.Get("star"))] });
        WaitForShow();
        Assert.Equal(("rewards-show-area", "auto_gameplay"), (Assert.Single(screens).Name, screens[0].Reason));
        Assert.Equal(2, Plates.Count);
        Game.RunFor(3);
        TapShow();
        WaitUntilAllHasLanded();
        AssertCountersShowTheRecord();
    }

    [Fact]
    public void A_show_whose_closing_action_fails_still_closes()
    {
        Show(closing: () => throw new IOException("broken"));
        WaitForShow();
        Game.RunFor(3);

        Assert.Contains("broken", Assert.Throws<PlayException>(TapShow).Message);
        Game.RunFor(0.5f);
        Assert.Equal(("none", true), (Game.PopupName, Game.AcceptsInput));
    }

    /// <summary>What it was to show is paid, and flies when it has been tapped away.</summary>
    [Fact]
    public void AShowThatFailsAsItBeginsIsStillThereToBeTappedAway()
    {
        int closings = 0;
        RewardsShowOpener.OpenRewardsShow([RewardEntry.CreateCurrency(Gem, 5)], new BrokenLook(), () => closings++);
        Assert.Contains("broken", Assert.Throws<PlayException>(() => Game.RunFor(1)).Message);
        Assert.Equal((nameof(RewardsShowPopup), 0), (Game.PopupName, closings));

        TapShow();
        TapShow();
        Game.RunFor(0.5f);
        Assert.Equal(("none", 1), (Game.PopupName, closings));
    }

    [Fact]
    public void What_follows_a_show_happens_once_although_the_player_taps_it_away_at_once()
    {
        Game.RunFrames();
        int beneath = 0,
            closings = 0;
        Show(closing: () => beneath++);
        new GameCollectableReward { Id = Coin, Quantity = 30 }
            .GrantReward("test")
            .ShowThenFly(new() { RibbonColor = RibbonColor.Blue }, () => closings++);

        for (int show = 0; show < 2; show++)
        {
            WaitForShow();
            for (int tap = 0; tap < 2 && PopupManager.IsPopupActive<RewardsShowPopup>(); tap++)
            {
                TapShow();
                Game.RunUntil(() => Flights.WereRewardsDisplayedLongEnough);
                Game.RunFor(0.1f);
            }
        }

        Game.RunUntil(() => !PopupManager.IsPopupActive<RewardsShowPopup>(), 3);
        WaitUntilAllHasLanded();
        Assert.Equal((1, 1), (beneath, closings));
        AssertCountersShowTheRecord();
    }

    /// <summary>Quick hands go on tapping, and get through soon, but what she has got stays for a moment at any pace.</summary>
    [Theory]
    [InlineData("prizes")]
    [InlineData("chest")]
    [InlineData("chest of the calendar")]
    [InlineData("chest of the level")]
    public void WhoTapsOnSeesWhatSheGets(string show)
    {
        foreach (float pause in (float[])[0.1f, 0.2f, 0.35f])
        {
            double opened = 0,
                seen = 0;
            Game.FrameCompleted += Look;
            Begin(show);
            for (int taps = 0; opened == 0 || PopupManager.IsPopupActive<RewardsShowPopup>(); taps++)
            {
                Assert.True(taps < 50, "It doesn't close.");
                Game.Tap(new Vector2(taps % 2 == 0 ? 300 : 700, 1200));
                Game.RunFor(pause);
            }
            Game.FrameCompleted -= Look;
            Assert.InRange(seen, 0.6, 1.5);
            Game.ListenFor(() => false);

            void Look()
            {
                if (!PopupManager.IsPopupActive<RewardsShowPopup>())
                    return;
                opened = Time.RealSeconds;
                if (Plates.Exists(plate => plate.Node.Scale.X > 0.5f))
                    seen += Time.RealDeltaSeconds;
            }
        }
    }

    private void Begin(string show)
    {
        switch (show)
        {
            case "chest of the calendar":
                CalendarRewardsShowOpener.ShowChest(0, cancellationToken: default).FireAndForget();
                break;
            case "chest of the level":
                Game.CallCheat("XPChange", "Amount=1000");
                break;
            default:
                Show(show == "chest" ? "gift-box" : null);
                break;
        }
    }

    /// <summary>However full their last row is, their middle stays where it is.</summary>
    [Fact]
    public void Many_rewards_all_find_room_on_the_screen()
    {
        List<float> middles = [];
        foreach (int count in (int[])[9, 12, 20])
        {
            Show(rewards: count);
            WaitForShow();
            Game.RunFor(3);

            var places = Plates.ConvertAll(plate => plate.Node.WorldPosition);
            Assert.Equal(count, places.Distinct().Count());
            Assert.All(places, place => Assert.True(Camera.CurrentVisibleArea.Expand(-0.6f).Contains(place)));
            middles.Add((places.Max(place => place.Y) + places.Min(place => place.Y)) / 2);
            TapShow();
            Game.RunUntil(() => Game.PopupName == "none" && Plates.Count == 0);
        }
        Assert.All(middles, middle => Assert.Equal(middles[0], middle, 0.2f));
    }

    private sealed record BrokenLook : RewardsShowOptions
    {
        public override RewardsShowBase CreateShow(RewardsShowPopup view, RewardsShowRequest request) => throw new IOException("broken");
    }
}
