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
    private const int VersionWithCamera = 400;

    private static DiscoveryBoxHomeIcon Icon =>
        SceneController.Instance!.HomeScreenService!.HomeUIController.FindHomeIcon<DiscoveryBoxHomeIcon>()!;

    private IEnumerable<int> WonBoxSetIds =>
        User.ActiveRewards.Select(reward => reward.SetID).Where(set => set is >= BathroomBoxSetId and <= CameraBoxSetId).Order();

    [Fact]
    public void ThePopupAtLevelThreeIntroducesTheBoxOfLevelFour()
    {
        RestartWith(user => user.Level = 2);
        ReachNextLevel();
        var popup = WaitForPopup();
        Assert.Equal("1/2", popup.ProgressBar.ProgressText!.Text);
        Assert.Equal(GetItemSprite(BathroomBoxSetId, 1), popup.BoxImage.Sprite);
        Assert.Equal(GetItemSprite(BathroomSpawnerSetId, 4), popup.UnlockedSpawnerImage.Sprite);
        Assert.Empty(WonBoxSetIds);
        Tap("ContinueButton");
        Assert.Equal("1/2", Icon.ProgressText.Text);

        // The icon opens the popup again, and its button leads to the board.
        Icon.Button!.Click();
        WaitUntilIdle();
        Tap("ContinueButton");
        Assert.Equal("board", Game.ScreenName);
    }

    [Fact]
    public void ReachingTheLevelOfABoxGrantsItOnce()
    {
        RestartWith(user => user.Level = 3);
        ReachNextLevel();
        Assert.Equal("2/2", WaitForPopup().ProgressBar.ProgressText!.Text);
        Assert.Equal("2/2", Icon.ProgressText.Text);
        Assert.Equal([BathroomBoxSetId], WonBoxSetIds);

        // The next box is one level away.
        Game.RunFor(5);
        Tap("DiscoveryBoxPopup/ContinueButton");
        WaitUntilIdle();
        Assert.Equal("0/1", Icon.ProgressText.Text);
        Icon.Button!.Click();
        Assert.Equal(Localizer.GetText("key_feature_discoverybox_description_single", 1), WaitForPopup().DescriptionText.Text);

        RestartWith();
        Tap("HomeButton");
        Assert.Equal([BathroomBoxSetId], WonBoxSetIds);
        Assert.False(PopupManager.IsPopupActive<DiscoveryBoxPopup>());
    }

    /// <summary>The box is granted at level 10. The camera was added in an update, when some players had passed that level.</summary>
    [Fact]
    public void TheCameraBoxIsAvailableToPlayersWhoWereBelowItsLevelWhenItWasAdded()
    {
        User.VersionEntryLevelList = [new() { VersionNumber = VersionWithCamera, Level = 9 }];
        var config = DiscoveryStage.Config;
        Assert.Equal(config.DiscoveryRewardList.Count, config.AvailableDiscoveryRewards.Count);
    }

    [Fact]
    public void TheCameraBoxIsNotAvailableToPlayersWhoHadReachedItsLevelWhenItWasAdded()
    {
        User.VersionEntryLevelList = [new() { VersionNumber = VersionWithCamera, Level = 10 }];
        var config = DiscoveryStage.Config;
        Assert.Equal(config.DiscoveryRewardList.Count - 1, config.AvailableDiscoveryRewards.Count);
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
        var shownSpawners = DiscoveryStage.Config.AvailableDiscoveryRewards.Select(box =>
            $"{DiscoveryStage.FindStageReachedByLevel(box.RewardLevel)!.FindUnlockedSpawner()}"
        );
        Assert.Equal([Washbasin, WishingTree, CoffeeMachine, SewingMachine, TokenPouch, Camera], shownSpawners);
    }

    /// <summary>A player who updates the game may have passed the levels of several boxes.</summary>
    [Fact]
    public void MissedBoxesAreGrantedEvenIfThePlayerOwnsAPartOfTheirSpawner()
    {
        RestartWith(user => user.Level = 9, new() { SetID = BathroomSpawnerSetId, Level = 1 });
        GoHomeForMissedBoxes();
        Assert.Equal([BathroomBoxSetId, GardenBoxSetId, CoffeeBoxSetId, SewingBoxSetId, SnackBoxSetId], WonBoxSetIds);
    }

    [Fact]
    public void AMissedBoxIsNotGrantedIfItsSpawnerIsOnTheShelf()
    {
        RestartWith(user => user.Level = 9);
        GoHomeForMissedBoxes();
        Game.Master.BoardEntity.Inventory.SpawnerItems =
        [
            new() { ItemEntity = ItemEntityFactory.Create(new(BathroomSpawnerSetId, 4), "extra") },
        ];
        ForgetGrantedBoxes();
        Assert.Equal([GardenBoxSetId, CoffeeBoxSetId, SewingBoxSetId, SnackBoxSetId], Icon.GrantMissedBoxes().Select(box => box.SetID));

        void ForgetGrantedBoxes() => User.NewItemBoxEntity.ClaimedNewItemBoxSetIds.Clear();
    }

    [Fact]
    public void AMissedBoxIsNotGrantedIfItsSpawnerIsOnTheBoard()
    {
        RestartWith(user => user.Level = 9, new() { SetID = BathroomSpawnerSetId, Level = 4 });
        GoHomeForMissedBoxes();
        Assert.Equal([GardenBoxSetId, CoffeeBoxSetId, SewingBoxSetId, SnackBoxSetId], WonBoxSetIds);
    }

    [Fact]
    public void TheHomeIconDisappearsWithTheLastBox()
    {
        RestartWith(user => user.Level = 9, new() { SetID = BathroomSpawnerSetId, Level = 4 });
        GoHomeForMissedBoxes();
        Assert.True(Icon.IsVisible());

        ReachNextLevel();
        WaitForPopup();
        Tap("ContinueButton");
        Assert.Equal([GardenBoxSetId, CoffeeBoxSetId, SewingBoxSetId, SnackBoxSetId, CameraBoxSetId], WonBoxSetIds);
        Assert.False(Icon.IsVisible());
    }

    private void GoHomeForMissedBoxes()
    {
        // The boxes may have been granted already, because some starts of the game show the home screen first.
        if (User.NewItemBoxEntity.ClaimedNewItemBoxSetIds.Count == 0)
            Tap("HomeButton");
    }

    private static Sprite GetItemSprite(int set, int level) => CurrentGame.MainBoardData.GetExactItemData(set, level)!.Image!;

    private DiscoveryBoxPopup WaitForPopup()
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
