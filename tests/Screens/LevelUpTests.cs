/*
 * Plays through level-ups and the trade of archived item chains, then checks the player data, the
 * events on the bus and what the screens show. CompletePlayerLevel fills the XP of the current
 * level, but the level rises only when CloseLevelUpChest has tapped the chest away, so the two
 * calls belong together in this order. The trade tests build on that: they reach the archiving
 * level, let two hours pass, meet the offer on the board, dismiss it with CloseOffer and take it
 * later with AcceptItemChainTrade. Tests that need a certain level or board restart the game with
 * a changed save first.
 */
using static Tests.ItemCodes;

namespace Tests.ScreensTests;

public class LevelUpTests : ScreenTestBase
{
    /// <summary>Archived items can be traded only after a timed task that requires them has expired.</summary>
    private const int SecondsUntilTradeCanBeOffered = 2 * 3600;

    [Fact]
    public void ThePlayerLevelRisesWhenTheLevelUpChestClosesAndSurplusXpIsKept()
    {
        const int SurplusXp = 3;
        CompletePlayerLevel(SurplusXp);
        // The XP bar is already full here, yet the level must still be 1. Without this check, a
        // level that rises before the chest closes would go unnoticed.
        Assert.Equal(1, User.Level);
        CloseLevelUpChest();
        Assert.Equal(2, User.Level);
        Assert.Equal(SurplusXp, User.LevelXP);
    }

    [Fact]
    public void AfterALevelUpTheTopBarShowsTheNewLevelAndTheRewardsOfTheChest()
    {
        const int SurplusXp = 3;
        CompletePlayerLevel(SurplusXp);
        CloseLevelUpChest();
        var avatar = TopBar.PlayerAvatar!;
        Assert.Equal("2", avatar.PlayerLevelText.Text);
        // The row is looked up after the level-up, so the surplus is divided by the XP total of
        // level 2, not of level 1. The cast avoids an integer division, which would drop the
        // fraction.
        Assert.Equal((float)SurplusXp / XpBars.GetCurrentLevelRow(User)!.TotalXP, avatar.XPBarFill!.GetFilledFraction(), 2);
        // The expected amounts are read from the player data after the chest has closed, so the
        // test holds for whatever rewards the balance data contains.
        Assert.Equal($"{User.Coin}", TopBar.CoinText.Text);
        Assert.Equal($"{User.Gem}", TopBar.GemText.Text);
        Assert.Equal($"{User.Energy}", TopBar.EnergyText.Text);
    }

    [Fact]
    public void AnUndoneLevelUpLeavesNoChest()
    {
        // The exception makes ChangeSaveOrRestore undo the change and then reaches Assert.Throws.
        // A failed assertion inside the block throws another type, so it cannot pass for the
        // expected exception.
        Assert.Throws<InvalidOperationException>(() =>
            CurrentGame.ChangeSaveOrRestore(() =>
            {
                // Adds just the XP that is missing: with 30 of 100 XP it would add 70. The next
                // assertion proves that a chest was pending before the undo; otherwise the check
                // at the end would prove nothing.
                User.ChangeXP(XpBars.GetCurrentLevelRow(User)!.TotalXP - User.LevelXP);
                Assert.True(CurrentGame.PendingLevelUpRewards.ArePending);
                throw new InvalidOperationException();
            })
        );
        Assert.False(CurrentGame.PendingLevelUpRewards.ArePending);
    }

    [Fact]
    public void AKeyPressedBeforeTheLevelUpChestOpensDoesNotSkipIt()
    {
        // The key takes effect after the block, when the chest is already open.
        using (InputBlocker.Block())
        {
            Game.PressKey(Key.Escape);
            Game.RunFor(0.1f);
            CompletePlayerLevel(extraXp: 0);
        }
        // Gives the postponed key time to act and the chest time to open. A key that skipped the
        // chest would leave IsLevelUpShown false.
        Game.RunFor(5);
        Assert.True(RewardPresentationPopup.IsLevelUpShown);
    }

    [Fact]
    public void ABoosterFromALevelUpChestIsReported()
    {
        // Searches the balance data, so the test does not depend on which level gives boosters.
        // Levels without a reward or with a missing or empty booster list do not match, and First
        // throws if no level is left.
        var level = CurrentGame.Balance.LevelRewardsConfig!.LevelData.LevelItems.First(level =>
            level.LevelUpReward?.Boosters is { Count: > 0 }
        );
        // The reward belongs to the row of the level that is being completed, so the player starts
        // at that level and not at the one before it.
        RestartWithChangedSave(user => user.Level = level.Level);
        var boosters = new RecordedBusEvents<AnalyticsEvents.BoosterReceived>();
        CompletePlayerLevel(extraXp: 0);
        CloseLevelUpChest();
        var booster = level.LevelUpReward!.Boosters[0];
        // Assert.Single also fails if the same booster is reported twice.
        Assert.Equal(new(booster.ID, booster.Amount, AnalyticsEvents.AnalyticsReasonPrefix.LevelUp.Text), Assert.Single(boosters));
    }

    [Fact]
    public void AnItemGivenByATaskPlaysTheRewardAnimationWithSound()
    {
        const bool Start = true,
            End = false;
        var animations = new RecordedBusEvents<PlayerDataEvents.RewardAnimationStartedOrEnded>();
        // Discards the sounds heard so far, so the last assertion sees only those of the reward
        // animation.
        Game.GetSoundsSinceLastCall();
        // Raising the event directly triggers the animation without a task being played.
        EventBus<PlayerDataEvents.XpAddedWithinLevel>.Raise(
            new(
                EventEntity: null,
                XpBars.GetCurrentLevelRow(User)!,
                ItemRewardOfCompletedTask: new() { ItemSet = MakeupSetId, ItemLevel = 2 }
            )
        );
        Game.RunFor(0.3f);
        // IsPlaying is true when the animation starts and false when it ends, so exactly one
        // complete animation must have run within the 0.3 seconds.
        Assert.Equal([Start, End], animations.Select(animation => animation.IsPlaying));
        Assert.NotEmpty(Game.GetSoundsSinceLastCall());
    }

    [Fact]
    public void AnItemFromTheLastTaskOfALevelIsAnimatedWhenTheXpBarIsFull()
    {
        const bool Start = true,
            End = false;
        var animations = new RecordedBusEvents<PlayerDataEvents.RewardAnimationStartedOrEnded>();
        EventBus<PlayerDataEvents.PlayerOrEventLevelIncreased>.Raise(
            new(
                EventEntity: null,
                XpBars.GetCurrentLevelRow(User)!,
                XpInNewLevel: 0,
                GrantedItemRewards: null,
                LevelUpReward: new(),
                NewLevel: 2,
                ItemRewardOfCompletedTask: new() { ItemSet = MakeupSetId, ItemLevel = 2 }
            )
        );
        // The wait is split in two: after 0.5 seconds nothing may have started, and after 2
        // seconds in total the animation must have started and ended.
        const float SecondsWhileBarIsFilling = 0.5f,
            SecondsUntilAnimationHasEnded = 1.5f;
        Game.RunFor(SecondsWhileBarIsFilling);
        Assert.Empty(animations);
        Game.RunFor(SecondsUntilAnimationHasEnded);
        Assert.Equal([Start, End], animations.Select(animation => animation.IsPlaying));
    }

    /// <summary>
    /// Serves as a readable case name and as a marker: the test stays on the board and removes the
    /// flight target of the XP bar there.
    /// </summary>
    private const string BoardScreenWithoutXpBar = "board without an experience bar";

    [Theory]
    [InlineData("board")]
    [InlineData("home")]
    [InlineData(BoardScreenWithoutXpBar)]
    public void ExperienceFromTheShopOpensTheLevelUpChestWhenTheShopCloses(string screen)
    {
        const int SurplusXp = 2;
        RestartWithChangedSave(user => user.Level = 3);
        if (screen == "home")
            Tap("HomeButton");
        Tap("ShopButton");
        // Some top bars have no XP bar.
        if (screen == BoardScreenWithoutXpBar)
            Game.GameRoot.RewardFlights.FlightTargets.BoardXPBar = null;
        // One full level plus 2 XP leads from level 3 to level 4 with 2 XP left. While the shop is
        // open, neither the popup nor the level may change.
        GainExperience(XpBars.GetCurrentLevelRow(User)!.TotalXP + SurplusXp);
        Assert.Equal(nameof(ShopPopup), Game.PopupName);
        Assert.Equal(3, User.Level);

        Game.PressKey(Key.Escape);
        CloseLevelUpChest();
        Assert.Equal(4, User.Level);
        Assert.Equal(SurplusXp, User.LevelXP);

        void GainExperience(int xp)
        {
            // Grants the XP as a reward that flies to the counters, then runs the game for four
            // seconds so that the flight is over before the caller checks anything.
            new ConfiguredCurrencyReward { Id = (int)CollectableType.XP, Quantity = xp }
                .GrantReward("test")
                .FlyToCounters();
            Game.RunFor(4);
        }
    }

    [Fact]
    public void AnArchivedItemChainCanBeTradedForAChest()
    {
        ReachLevelThatArchivesMakeupAndCloseOffer();
        AcceptItemChainTrade();
        Assert.False(IsVisible("ArchiveTaskIcon/Button"));

        // Cell 3,4 is the middle cell, where the makeup item was. It is checked on the running
        // board first and after a restart in the save, so a removal that was not saved fails too.
        Assert.Null(Game.FindItem(3, 4));
        Game.Restart();
        Assert.Null(SavedItemInMiddleCell);
        const int GoldenChestSet = 125;
        Assert.Single(User.ActiveRewards, reward => reward.SetID == GoldenChestSet);
    }

    [Fact]
    public void TheIconOfATradeOfferShowsTheRemainingTime()
    {
        ReachLevelThatArchivesMakeupAndCloseOffer();
        var offer = Assert.Single(Game.GameRoot.PlayerSave.Inventory.ArchiveTaskItems!);
        Assert.True(offer.Activated);
        // The save holds the end of the offer in Unix seconds, while the formatter takes
        // milliseconds: 90 remaining seconds are passed as 90000.
        Assert.Equal(
            TimeFormatter.GetCountdownText((offer.EndTimeSeconds - DateUtils.GetCurrentUnixSeconds()) * 1000),
            Node.Root.GetComponentInChildren<ArchiveTaskIcon>()!.CountdownText.Text
        );
    }

    [Fact]
    public void TheTradeOfAnArchivedItemChainIsReported()
    {
        var makeupChain = ReachLevelThatArchivesMakeupAndCloseOffer();
        // Recording begins after the offer has been closed, so the rewards of the level-up chest
        // are not among the reports.
        var tradeReports = new RecordedBusEvents<AnalyticsEvents.ArchiveTaskCompleted>();
        var rewardReports = new RecordedBusEvents<AnalyticsEvents.RewardAddedToRewardsArea>();
        AcceptItemChainTrade();
        Assert.Equal(makeupChain.VersionId, Assert.Single(tradeReports).ArchivedItemChainVersion.VersionId);
        Assert.Equal(makeupChain.GetArchiveTaskNameForAnalytics(), Assert.Single(rewardReports).Reason);
    }

    /// <summary>
    /// Leaves the player on the board with the offer dismissed, so the trade can be accepted
    /// through its icon. Returns the chain so that callers can compare reports with it.
    /// </summary>
    private ItemChainVersion ReachLevelThatArchivesMakeupAndCloseOffer()
    {
        var makeupChain = CurrentGame.ItemChains.FindChainVersionOfItemSet(MakeupSetId)!;
        // Starts one level early, because completing the level adds the missing one: a chain
        // archived at level 15 needs a start at level 14.
        RestartWithChangedSave(user => user.Level = makeupChain.ArchivedAtPlayerLevel - 1, CreateItem(MakeupLevel5));
        CompletePlayerLevel(extraXp: 0);
        CloseLevelUpChest();
        // The time must pass after the level-up, since the timed task does not exist before the
        // chain is archived.
        Game.MinimizeWindowFor(SecondsUntilTradeCanBeOffered);
        Tap("PlayButton");
        Assert.Equal(nameof(ArchiveItemsPopup), Game.PopupName);
        CloseOffer();
        return makeupChain;
    }

    /// <summary>The player closes the offer and keeps items of the chain on the board.</summary>
    [Fact]
    public void TheOfferToTradeAnArchivedItemChainOpensOnce()
    {
        var makeupChain = CurrentGame.ItemChains.FindChainVersionOfItemSet(MakeupSetId)!;
        // Starts at the archiving level itself, so no level-up chest comes before the offer.
        RestartWithChangedSave(user => user.Level = makeupChain.ArchivedAtPlayerLevel, CreateItem(MakeupLevel5));
        Game.PutItem(MakeupLevel3, 2, 4);
        // The second item was put on the board after the save had been loaded, so it must be saved
        // to survive the next restart.
        User.SavePlayerData();
        Game.Restart(SecondsUntilTradeCanBeOffered);
        Assert.True(Game.ClosePopupsUntil(PopupManager.IsPopupActive<ArchiveItemsPopup>));
        CloseOffer();
        WaitUntilIdle();
        Assert.False(Game.ClosePopupsUntil(PopupManager.IsPopupActive<ArchiveItemsPopup>));
        // Asks the handler directly as well, because an offer that has not opened could still be
        // due.
        Assert.Null(new ArchiveItemsPopupHandler().GetDuePopupRequest());
        // The player can still accept the trade later.
        Assert.Single(Game.GameRoot.PlayerSave.Inventory.ArchiveTaskItems);
    }

    /// <summary>The chain is archived at a later level, so these tests make the offer due themselves.</summary>
    private const int LevelBeforeMakeupChainIsArchived = 9;

    [Fact]
    public void TheOfferToTradeAnItemChainWaitsForTheRewardsOfATask()
    {
        RestartWithChangedSave(user => user.Level = LevelBeforeMakeupChainIsArchived);
        MakeTradeOfferDueAndCompleteTask();
        Assert.True(WaitForTradeOffer());
        // The displayed coins lag behind the saved ones while coins fly, so a lower number means
        // that the offer came too early.
        Assert.True(CurrentGame.CurrencyCounters!.DisplayedCoins >= User.Coin, "Coins are still flying");
        // A completed level would delay the offer further.
        Assert.False(User.TempLevelUpPopupInfo.Set);
        Assert.Equal("board", Game.ScreenName);
    }

    [Fact]
    public void TheOfferToTradeAnItemChainWaitsUntilThePlayerReturnsToTheBoardAfterALevelUp()
    {
        RestartWithChangedSave(user => user.Level = LevelBeforeMakeupChainIsArchived);
        CollectExperienceUntilNextTaskCompletesLevel();
        MakeTradeOfferDueAndCompleteTask();
        // The level-up chest is open instead.
        Assert.False(WaitForTradeOffer());

        CloseLevelUpChest();
        // Closing the chest leads to the home screen. The offer must not open there, even after
        // other popups are closed, but only when PlayButton leads back to the board.
        Assert.Equal("home", Game.ScreenName);
        Assert.False(PopupManager.IsPopupActive<ArchiveItemsPopup>());
        Assert.False(Game.ClosePopupsUntil(PopupManager.IsPopupActive<ArchiveItemsPopup>));
        Tap("PlayButton");
        Assert.Equal(nameof(ArchiveItemsPopup), Game.PopupName);

        // Stops one XP short of the next level, so the reward of the next task completes it. With
        // 30 of 100 XP it would add 69.
        void CollectExperienceUntilNextTaskCompletesLevel() => User.ChangeXP(XpBars.GetCurrentLevelRow(User)!.TotalXP - User.LevelXP - 1);
    }

    /// <summary>
    /// The items for the task are placed and given a second to settle before the offer is added.
    /// The task is then completed at once, so the offer falls due while its rewards are still on
    /// their way.
    /// </summary>
    private void MakeTradeOfferDueAndCompleteTask()
    {
        var makeupChain = CurrentGame.ItemChains.FindChainVersionOfItemSet(MakeupSetId)!;
        Game.PutItemsForNextTaskOnBoard();
        Game.RunFor(1);
        Game.GameRoot.PlayerSave.Inventory.ArchiveTaskItems.Add(
            new(CurrentGame.ItemChains.ArchivedItemExchange.GetEndUnixSecondsOfNewTask(), makeupChain.VersionId)
        );
        Game.Tap("DoneButton");
    }

    /// <summary>Returns false if the trade is not offered within 600 frames.</summary>
    private bool WaitForTradeOffer()
    {
        // Checks before running a frame, so an offer that is already open is found without delay.
        for (var frames = 0; frames < 600; frames++, Game.RunFrames())
            if (PopupManager.IsPopupActive<ArchiveItemsPopup>())
                return true;
        return false;
    }

    [Fact]
    public void TradingTwoArchivedItemChainsRemovesAllTheirItemsExceptSpawners()
    {
        // The trades are made in ascending order. After the first one, the helper sets the level
        // to 18 directly, so the levels between 15 and 19 are not played.
        const int ArchiveLevelOfMakeup = 15,
            ArchiveLevelOfSports = 19;
        RestartWithChangedSave(user => user.Level = ArchiveLevelOfMakeup - 1, CreateItem(MakeupLevel5));
        Game.PutItem(HairLevel4, 2, 4);
        Game.PutItem(SportswearLevel4, 4, 4);
        const string Dumbbell = "22_4";
        Game.PutItem(Dumbbell, 2, 5);

        ReachLevelAndAcceptTrade(ArchiveLevelOfMakeup);
        ReachLevelAndAcceptTrade(ArchiveLevelOfSports);
        Assert.Equal(ArchiveLevelOfSports, User.Level);

        var player = Game.GameRoot.PlayerSave;
        // Collects the sets from the board, the inventory and the rewards area, so an item that
        // was only moved is found as well. An empty cell yields 0, which IsSpawner lets pass.
        var ownedSets = player
            .Positions.Select(position => position.Item?.SetID ?? 0)
            .Concat(player.Inventory.InventoryItems.Select(item => item.SetID))
            .Concat(User.ActiveRewards.Select(reward => reward.SetID));
        Assert.DoesNotContain(ownedSets, set => IsArchived(set) && !IsSpawner(set));

        static bool IsArchived(int set) => set >= ItemChainManager.ItemSetIdOffsetOfArchivedItems;

        // Only the sets of spawners end in 0.
        static bool IsSpawner(int set) => set % 10 == 0;

        void ReachLevelAndAcceptTrade(int level)
        {
            User.Level = level - 1;
            CompletePlayerLevel(extraXp: 0);
            CloseLevelUpChest();
            Game.MinimizeWindowFor(SecondsUntilTradeCanBeOffered);
            Tap("PlayButton");
            CloseOtherPopups();
            CloseOffer();
            AcceptItemChainTrade();
        }

        void CloseOtherPopups()
        {
            // The popup is checked before each key press, so Escape does not close the offer
            // itself. The limit of five ends the loop if no offer appears.
            for (var tries = 0; tries < 5 && Game.PopupName != nameof(ArchiveItemsPopup); tries++)
                Game.PressKey(Key.Escape);
        }
    }

    private void CloseOffer() => Tap(EmptyScreenPosition);

    /// <summary>
    /// The offer must have been closed before, since its icon is what gets tapped. The trade takes
    /// both taps, in this order.
    /// </summary>
    private void AcceptItemChainTrade()
    {
        Tap("ArchiveTaskIcon/Button");
        Tap(EmptyScreenPosition);
    }

    private void CloseLevelUpChest()
    {
        // The rise of the level is the sign that the chest has closed, so the number of taps need
        // not be known. Waiting afterwards lets the following animations finish before the caller
        // looks at the screen.
        TapUntilPlayerLevelRises();
        WaitUntilIdle();
    }
}
