/*
 * Tests when discovery boxes are granted, what the popup and the home icon announce, and which
 * boxes a player is entitled to. Most tests restart the game with a changed save, then either
 * complete one more player level or go home to collect boxes of levels already passed. The result
 * is read from the user's active rewards and compared with the expected box ids. The level, shelf
 * and board must be prepared before or during the restart, because the start of the game may
 * already grant the boxes.
 */
using Tests.ScreensTests;
using static Tests.ItemCodes;

namespace Tests.ItemGuideTests;

public sealed class DiscoveryBoxTests : ScreenTestBase
{
    /// <summary>Each discovery box contains the first spawner of an item chain.</summary>
    private const int BathroomBoxSetId = 202,
        GardenBoxSetId = 203,
        CoffeeBoxSetId = 204,
        SewingBoxSetId = 205,
        SnackBoxSetId = 206,
        CameraBoxSetId = 207;

    /// <summary>The washbasin is the first bathroom spawner that gives items.</summary>
    private const int BathroomSpawnerSetId = 30,
        ItemLevelOfSpawnerPart = 1,
        ItemLevelOfWashbasin = 4;

    /// <summary>
    /// Tests that earn this box start one level below, at 3, and complete a single level.
    /// </summary>
    private const int PlayerLevelForBathroomBox = 4;

    /// <summary>A player of this level has passed the levels of all boxes except the camera box.</summary>
    private const int PlayerLevelAfterFiveBoxes = 9,
        PlayerLevelForCameraBox = 10;
    /// <summary>
    /// The camera box depends on the level that the player had on entering this version: 9 leaves
    /// it available, 10 does not.
    /// </summary>
    private const int GameVersionWithCameraBox = 400;

    /// <summary>
    /// The icon is looked up on each access, so a test that restarts the game gets the icon of the
    /// current scene. If the scene or the icon is missing, the access throws and the test fails.
    /// </summary>
    private static DiscoveryBoxHomeIcon HomeIcon =>
        BoardSceneController.Instance!.HomeScreenService!.HomeUIController.Icons.FindHomeIcon<DiscoveryBoxHomeIcon>()!;

    /// <summary>
    /// The filter accepts ids from 202 to 207 and so relies on the box ids being consecutive.
    /// Sorting makes the order of granting irrelevant, but duplicates stay, so a box granted twice
    /// breaks a comparison.
    /// </summary>
    private IEnumerable<int> GrantedBoxSetIds =>
        User.ActiveRewards.Select(reward => reward.SetID).Where(set => set is >= BathroomBoxSetId and <= CameraBoxSetId).Order();

    /// <summary>
    /// Unlike the granted ids, these are not sorted, so the tests also check the order in which the
    /// configuration lists the boxes.
    /// </summary>
    private static IEnumerable<int> BoxSetIdsAvailableToPlayer =>
        DiscoveryBoxLevelRange.BoxesConfig.BoxConfigsAvailableToPlayer.Select(box => box.ItemSetID);

    [Fact]
    public void ThePopupAtLevelThreeIntroducesTheBoxOfLevelFour()
    {
        const string OneOfTwoLevelsReached = "1/2";
        // The way to the first box leads from level 2 to level 4. Level 3 is therefore one step of
        // two, which gives "1/2", and level 4 would give "2/2".
        RestartWithChangedSave(user => user.Level = 2);
        ReachNextPlayerLevel();
        var popup = WaitForDiscoveryBoxPopup();
        Assert.Equal(OneOfTwoLevelsReached, popup.ProgressBar.ProgressText!.Text);
        Assert.Equal(GetItemSprite(BathroomBoxSetId, 1), popup.BoxImage.Sprite);
        Assert.Equal(GetItemSprite(BathroomSpawnerSetId, ItemLevelOfWashbasin), popup.UnlockedSpawnerImage.Sprite);
        Assert.Empty(GrantedBoxSetIds);
        Tap("ContinueButton");
        Assert.Equal(OneOfTwoLevelsReached, HomeIcon.ProgressText.Text);
    }

    [Fact]
    public void TheHomeIconOpensTheDiscoveryBoxPopupWhoseButtonLeadsToTheBoard()
    {
        RestartWithChangedSave(user => user.Level = 2);
        ReachNextPlayerLevel();
        WaitForDiscoveryBoxPopup();
        Tap("ContinueButton");

        // The popup of the level-up is closed by now, so the next ContinueButton belongs to the
        // popup that the icon opens.
        HomeIcon.Button!.Click();
        WaitUntilIdle();
        Tap("ContinueButton");
        Assert.Equal("board", Game.ScreenName);
    }

    [Fact]
    public void AfterABoxWasGrantedTheHomeIconAndThePopupShowTheNextBox()
    {
        const int LevelsUntilNextBox = 1;
        RestartWithChangedSave(user => user.Level = PlayerLevelForBathroomBox - 1);
        ReachNextPlayerLevel();
        WaitForDiscoveryBoxPopup();
        Tap("DiscoveryBoxPopup/ContinueButton");
        WaitUntilIdle();
        // The count starts anew after a box: the step to level 4 no longer counts, and one level
        // remains until the next box.
        Assert.Equal($"0/{LevelsUntilNextBox}", HomeIcon.ProgressText.Text);
        HomeIcon.Button!.Click();
        Assert.Equal(
            Localizer.GetText("key_feature_discoverybox_description_single", LevelsUntilNextBox),
            WaitForDiscoveryBoxPopup().DescriptionText.Text
        );
    }

    [Fact]
    public void ReachingTheLevelOfABoxGrantsItOnce()
    {
        const string BothLevelsReached = "2/2";
        RestartWithChangedSave(user => user.Level = PlayerLevelForBathroomBox - 1);
        ReachNextPlayerLevel();
        Assert.Equal(BothLevelsReached, WaitForDiscoveryBoxPopup().ProgressBar.ProgressText!.Text);
        Assert.Equal(BothLevelsReached, HomeIcon.ProgressText.Text);
        Assert.Equal([BathroomBoxSetId], GrantedBoxSetIds);

        // The second start and visit to the home screen would grant the box again if the game
        // forgot that it was claimed.
        RestartWithChangedSave();
        Tap("HomeButton");
        Assert.Equal([BathroomBoxSetId], GrantedBoxSetIds);
        Assert.False(PopupManager.IsPopupActive<DiscoveryBoxPopup>());
    }

    [Fact]
    public void TheCameraBoxIsAvailableToPlayersWhoWereBelowItsLevelWhenItWasAdded()
    {
        User.VersionEntryLevelList = [new() { VersionNumber = GameVersionWithCameraBox, Level = PlayerLevelForCameraBox - 1 }];
        Assert.Equal(
            [BathroomBoxSetId, GardenBoxSetId, CoffeeBoxSetId, SewingBoxSetId, SnackBoxSetId, CameraBoxSetId],
            BoxSetIdsAvailableToPlayer
        );
    }

    [Fact]
    public void TheCameraBoxIsNotAvailableToPlayersWhoHadReachedItsLevelWhenItWasAdded()
    {
        // This is the boundary case: a level equal to the box's level of 10 already counts as
        // reached.
        User.VersionEntryLevelList = [new() { VersionNumber = GameVersionWithCameraBox, Level = PlayerLevelForCameraBox }];
        Assert.Equal([BathroomBoxSetId, GardenBoxSetId, CoffeeBoxSetId, SewingBoxSetId, SnackBoxSetId], BoxSetIdsAvailableToPlayer);
    }

    [Fact]
    public void EachDiscoveryBoxUnlocksItsOwnSpawner()
    {
        var playerLevelsThatEarnBoxes = DiscoveryBoxLevelRange.BoxesConfig.BoxConfigsAvailableToPlayer.Select(box => box.RewardLevel);
        // Formatting turns each spawner into its item code. A missing spawner would become an
        // empty string and fail the comparison, while a missing range would throw.
        var unlockedSpawners = playerLevelsThatEarnBoxes.Select(level =>
            $"{DiscoveryBoxLevelRange.FindRangeOfPreviousPlayerLevel(level)!.FindSpawnerUnlockedByBox()}"
        );
        Assert.Equal(
            [BathroomSpawnerLevel4, WishingTreeLevel4, CoffeeMachineLevel6, SewingMachineLevel1, TokenPouchLevel1, CameraLevel6],
            unlockedSpawners
        );
    }

    /// <summary>After an update, a player may have passed the levels of several boxes.</summary>
    [Fact]
    public void MissedBoxesAreGrantedEvenIfThePlayerOwnsAPartOfTheirSpawner()
    {
        // The player owns level 1 of spawner set 30, which is below the washbasin at level 4, so
        // the bathroom box is still due.
        RestartWithChangedSave(
            user => user.Level = PlayerLevelAfterFiveBoxes,
            new() { SetID = BathroomSpawnerSetId, Level = ItemLevelOfSpawnerPart }
        );
        GoHomeAndReceiveMissedBoxes();
        Assert.Equal([BathroomBoxSetId, GardenBoxSetId, CoffeeBoxSetId, SewingBoxSetId, SnackBoxSetId], GrantedBoxSetIds);
    }

    [Fact]
    public void AMissedBoxIsNotGrantedIfItsSpawnerIsOnTheShelf()
    {
        // The shelf is filled before the restart, since a start that shows the home screen grants
        // boxes at once.
        Game.GameRoot.PlayerSave.Inventory.SpawnerItems =
        [
            new() { ItemEntity = ItemEntityFactory.Create(new(BathroomSpawnerSetId, ItemLevelOfWashbasin), "extra") },
        ];
        RestartWithChangedSave(user => user.Level = PlayerLevelAfterFiveBoxes);
        GoHomeAndReceiveMissedBoxes();
        Assert.Equal([GardenBoxSetId, CoffeeBoxSetId, SewingBoxSetId, SnackBoxSetId], GrantedBoxSetIds);
    }

    [Fact]
    public void AMissedBoxIsNotGrantedIfItsSpawnerIsOnTheBoard()
    {
        RestartWithChangedSave(
            user => user.Level = PlayerLevelAfterFiveBoxes,
            new() { SetID = BathroomSpawnerSetId, Level = ItemLevelOfWashbasin }
        );
        GoHomeAndReceiveMissedBoxes();
        Assert.Equal([GardenBoxSetId, CoffeeBoxSetId, SewingBoxSetId, SnackBoxSetId], GrantedBoxSetIds);
    }

    /// <summary>The last chest of a board week leads to the home screen, where its rewards fly.</summary>
    [Fact]
    public void MissedBoxesWaitForTheNextVisitIfTheRewardsOfAChestMustFly()
    {
        RestartWithChangedSave(user => user.Level = PlayerLevelAfterFiveBoxes);
        // The restart may already have granted the boxes. Clearing both the claims and the rewards
        // makes them count as missed again.
        User.NewItemBoxEntity.ClaimedNewItemBoxSetIds.Clear();
        User.ActiveRewards.Clear();
        CurrentGame.PendingLevelUpRewards.OnChestClosed(new(new() { MaxCoinCount = 5 }, new(), IsFromEventBoard: true));
        Tap("HomeButton");
        Assert.False(CurrentGame.PendingLevelUpRewards.ArePending);
        Assert.Empty(GrantedBoxSetIds);

        // The first visit used up the pending chest rewards, so nothing holds back the boxes on
        // the second one.
        Tap("PlayButton");
        Tap("HomeButton");
        Assert.Equal([BathroomBoxSetId, GardenBoxSetId, CoffeeBoxSetId, SewingBoxSetId, SnackBoxSetId], GrantedBoxSetIds);
    }

    [Fact]
    public void TheHomeIconDisappearsWhenThePlayerGetsTheLastBox()
    {
        RestartWithChangedSave(user => user.Level = PlayerLevelAfterFiveBoxes);
        GoHomeAndReceiveMissedBoxes();
        Assert.True(HomeIcon.IsVisible());

        // Going from level 9 to 10 earns the camera box, after which the icon has no further box
        // to announce.
        ReachNextPlayerLevel();
        WaitForDiscoveryBoxPopup();
        Tap("ContinueButton");
        Assert.Equal([BathroomBoxSetId, GardenBoxSetId, CoffeeBoxSetId, SewingBoxSetId, SnackBoxSetId, CameraBoxSetId], GrantedBoxSetIds);
        Assert.False(HomeIcon.IsVisible());
    }

    private void GoHomeAndReceiveMissedBoxes()
    {
        // Some starts of the game show the home screen first, which grants the boxes.
        if (User.NewItemBoxEntity.ClaimedNewItemBoxSetIds.Count == 0)
            Tap("HomeButton");
    }

    private static Sprite GetItemSprite(int itemSetId, int itemLevel) =>
        CurrentGame.MainBoardData.GetItemData(itemSetId, itemLevel)!.Image!;

    /// <summary>
    /// Waits for the end of the opening animation and for accepted input, because an earlier tap on
    /// the popup could be lost. The popup is looked up again afterwards, as the wait itself doesn't
    /// return it.
    /// </summary>
    private DiscoveryBoxPopup WaitForDiscoveryBoxPopup()
    {
        Game.RunUntil(
            () => PopupManager.FindActivePopup<DiscoveryBoxPopup>() is { IsOpeningAnimationFinished: true } && Game.AcceptsInput,
            30
        );
        return PopupManager.FindActivePopup<DiscoveryBoxPopup>()!;
    }

    /// <summary>
    /// Raises the level through play instead of setting it, so that the level-up steps which open
    /// the popup and grant a box really run.
    /// </summary>
    private void ReachNextPlayerLevel()
    {
        CompletePlayerLevel(extraXp: 0);
        TapUntilPlayerLevelRises();
    }
}
