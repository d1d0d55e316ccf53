using Tests.ScreensTests;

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

    private const int BathroomSpawnerSetId = 30;
    private const int VersionWithCameraBox = 400;

    private static DiscoveryBoxHomeIcon HomeIcon =>
        SceneController.Instance!.HomeScreenService!.HomeUIController.FindHomeIcon<DiscoveryBoxHomeIcon>()!;

    private IEnumerable<int> WonBoxSetIds =>
        User.ActiveRewards.Select(reward => reward.SetID).Where(set => set is >= BathroomBoxSetId and <= CameraBoxSetId).Order();

    [Fact]
    public void ThePopupAtLevelThreeIntroducesTheBoxOfLevelFour()
    {
        RestartWithChangedSave(user => user.Level = 2);
        ReachNextLevel();
        var popup = WaitForDiscoveryBoxPopup();
        Assert.Equal("1/2", popup.ProgressBar.ProgressText!.Text);
        Assert.Equal(GetItemSprite(BathroomBoxSetId, 1), popup.BoxImage.Sprite);
        Assert.Equal(GetItemSprite(BathroomSpawnerSetId, 4), popup.UnlockedSpawnerImage.Sprite);
        Assert.Empty(WonBoxSetIds);
        Tap("ContinueButton");
        Assert.Equal("1/2", HomeIcon.ProgressText.Text);

        // The icon opens the popup again, and its button leads to the board.
        HomeIcon.Button!.Click();
        WaitUntilIdle();
        Tap("ContinueButton");
        Assert.Equal("board", Game.ScreenName);
    }

    [Fact]
    public void ReachingTheLevelOfABoxGrantsItOnce()
    {
        RestartWithChangedSave(user => user.Level = 3);
        ReachNextLevel();
        Assert.Equal("2/2", WaitForDiscoveryBoxPopup().ProgressBar.ProgressText!.Text);
        Assert.Equal("2/2", HomeIcon.ProgressText.Text);
        Assert.Equal([BathroomBoxSetId], WonBoxSetIds);

        // The next box is one level away.
        Game.RunFor(5);
        Tap("DiscoveryBoxPopup/ContinueButton");
        WaitUntilIdle();
        Assert.Equal("0/1", HomeIcon.ProgressText.Text);
        HomeIcon.Button!.Click();
        Assert.Equal(Localizer.GetText("key_feature_discoverybox_description_single", 1), WaitForDiscoveryBoxPopup().DescriptionText.Text);

        RestartWithChangedSave();
        Tap("HomeButton");
        Assert.Equal([BathroomBoxSetId], WonBoxSetIds);
        Assert.False(PopupManager.IsPopupActive<DiscoveryBoxPopup>());
    }

    /// <summary>The box is granted at level 10. It was added in an update, when some players had already passed that level.</summary>
    [Fact]
    public void TheCameraBoxIsAvailableToPlayersWhoWereBelowItsLevelWhenItWasAdded()
    {
        User.VersionEntryLevelList = [new() { VersionNumber = VersionWithCameraBox, Level = 9 }];
        var config = DiscoveryBoxStage.BoxesConfig;
        Assert.Equal(config.DiscoveryRewardList.Count, config.AvailableBoxConfigs.Count);
    }

    [Fact]
    public void TheCameraBoxIsNotAvailableToPlayersWhoHadReachedItsLevelWhenItWasAdded()
    {
        User.VersionEntryLevelList = [new() { VersionNumber = VersionWithCameraBox, Level = 10 }];
        var config = DiscoveryBoxStage.BoxesConfig;
        Assert.Equal(config.DiscoveryRewardList.Count - 1, config.AvailableBoxConfigs.Count);
    }

    [Fact]
    public void EachDiscoveryStageShowsTheSpawnerThatItsBoxUnlocks()
    {
        const string Washbasin = "30_4",
            WishingTree = "40_4",
            CoffeeMachine = "50_6",
            SewingMachine = "85_1",
            TokenPouch = "90_1",
            Camera = "150_6";
        var shownSpawners = DiscoveryBoxStage.BoxesConfig.AvailableBoxConfigs.Select(box =>
            $"{DiscoveryBoxStage.FindStageOfPreviousLevel(box.RewardLevel)!.FindUnlockedSpawner()}"
        );
        Assert.Equal([Washbasin, WishingTree, CoffeeMachine, SewingMachine, TokenPouch, Camera], shownSpawners);
    }

    /// <summary>A player who updates the game may have passed the levels of several boxes.</summary>
    [Fact]
    public void MissedBoxesAreGrantedEvenIfThePlayerOwnsAPartOfTheirSpawner()
    {
        RestartWithChangedSave(user => user.Level = 9, new() { SetID = BathroomSpawnerSetId, Level = 1 });
        GoHomeAndReceiveMissedBoxes();
        Assert.Equal([BathroomBoxSetId, GardenBoxSetId, CoffeeBoxSetId, SewingBoxSetId, SnackBoxSetId], WonBoxSetIds);
    }

    [Fact]
    public void AMissedBoxIsNotGrantedIfItsSpawnerIsOnTheShelf()
    {
        RestartWithChangedSave(user => user.Level = 9);
        GoHomeAndReceiveMissedBoxes();
        Game.Master.BoardEntity.Inventory.SpawnerItems =
        [
            new() { ItemEntity = ItemEntityFactory.Create(new(BathroomSpawnerSetId, 4), "extra") },
        ];
        ForgetGrantedBoxes();
        Assert.Equal([GardenBoxSetId, CoffeeBoxSetId, SewingBoxSetId, SnackBoxSetId], HomeIcon.GrantMissedBoxes().Select(box => box.SetID));

        void ForgetGrantedBoxes() => User.NewItemBoxEntity.ClaimedNewItemBoxSetIds.Clear();
    }

    [Fact]
    public void AMissedBoxIsNotGrantedIfItsSpawnerIsOnTheBoard()
    {
        RestartWithChangedSave(user => user.Level = 9, new() { SetID = BathroomSpawnerSetId, Level = 4 });
        GoHomeAndReceiveMissedBoxes();
        Assert.Equal([GardenBoxSetId, CoffeeBoxSetId, SewingBoxSetId, SnackBoxSetId], WonBoxSetIds);
    }

    [Fact]
    public void TheHomeIconDisappearsWhenThePlayerGetsTheLastBox()
    {
        RestartWithChangedSave(user => user.Level = 9, new() { SetID = BathroomSpawnerSetId, Level = 4 });
        GoHomeAndReceiveMissedBoxes();
        Assert.True(HomeIcon.IsVisible());

        ReachNextLevel();
        WaitForDiscoveryBoxPopup();
        Tap("ContinueButton");
        Assert.Equal([GardenBoxSetId, CoffeeBoxSetId, SewingBoxSetId, SnackBoxSetId, CameraBoxSetId], WonBoxSetIds);
        Assert.False(HomeIcon.IsVisible());
    }

    private void GoHomeAndReceiveMissedBoxes()
    {
        // The boxes may have been granted already, because some starts of the game show the home screen first.
        if (User.NewItemBoxEntity.ClaimedNewItemBoxSetIds.Count == 0)
            Tap("HomeButton");
    }

    private static Sprite GetItemSprite(int set, int level) => CurrentGame.MainBoardData.GetItemDataWithoutReplacement(set, level)!.Image!;

    private DiscoveryBoxPopup WaitForDiscoveryBoxPopup()
    {
        Game.RunUntil(
            () => PopupManager.FindActivePopup<DiscoveryBoxPopup>() is { IsOpeningAnimationFinished: true } && Game.AcceptsInput,
            30
        );
        return PopupManager.FindActivePopup<DiscoveryBoxPopup>()!;
    }

    private void ReachNextLevel()
    {
        CompleteLevel(extraXp: 0);
        TapUntilLevelRises();
    }
}
