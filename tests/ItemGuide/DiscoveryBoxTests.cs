using Tests.ScreensTests;

namespace Tests.ItemGuideTests;

public sealed class DiscoveryBoxTests : ScreenTest
{
    private static DiscoveryBoxHomeIcon Icon =>
        SceneController.Instance!.HomeScreenService!.HomeUIController.FindHomeIcon<DiscoveryBoxHomeIcon>()!;

    private string Boxes =>
        string.Join(' ', User.ActiveRewards.Select(reward => reward.SetID).Where(set => set is >= 202 and <= 207).Order());

    [Fact]
    public void TheBoxIsIntroducedAndThenComesOnceAfterItsLevelUp()
    {
        Arrange(user => user.Level = 2);
        LevelUp();
        Assert.Equal(("1/2", ""), (WaitForPopup().ProgressBar.ProgressTextRatio!.Text, Boxes));
        Assert.Equal((ImageOf(202, 1), ImageOf(30, 4)), (WaitForPopup().BoxImage.Sprite, WaitForPopup().UnlockedSpawnerImage.Sprite));
        Tap("ContinueButton");
        Assert.Equal("1/2", Icon.ProgressText.Text);

        Icon.Button!.Click();
        Settle();
        Tap("ContinueButton");
        Assert.Equal("board", Game.ScreenName);

        LevelUp();
        Assert.Equal(("2/2", "202"), (WaitForPopup().ProgressBar.ProgressTextRatio!.Text, Boxes));
        Assert.Equal("2/2", Icon.ProgressText.Text);
        Game.RunFor(5);
        Tap("DiscoveryBoxPopup/ContinueButton");
        Settle();
        Assert.Equal("0/1", Icon.ProgressText.Text);
        Icon.Button!.Click();
        Assert.Equal(Localizer.GetText("key_feature_discoverybox_description_single", 1), WaitForPopup().DescriptionText.Text);

        Arrange();
        Tap("HomeButton");
        Assert.Equal("202", Boxes);
        Assert.False(PopupManager.IsPopupActive<DiscoveryBoxPopup>());
    }

    [Theory]
    [InlineData(9, 0)]
    [InlineData(10, 1)]
    public void WhoHadPassedTheCamerasLevelBeforeTheBoxesCameGetsNoneForIt(int levelThen, int missing)
    {
        User.VersionEntryLevelList = [new() { VersionNumber = 400, Level = levelThen }];
        var config = DiscoveryStage.Config;
        Assert.Equal(config.DiscoveryRewardList.Count - missing, config.AvailableDiscoveryRewards.Count);
    }

    /// <summary>Each box begins a chain of its own.</summary>
    [Fact]
    public void TheNextMachineIsPicturedOnTheWayToItsBox() =>
        Assert.Equal(
            ["30_4", "40_4", "50_6", "85_1", "90_1", "150_6"],
            DiscoveryStage.Config.AvailableDiscoveryRewards.Select(box =>
                $"{DiscoveryStage.FindStageReachedByLevel(box.RewardLevel)!.FindUnlockedSpawner()}"
            )
        );

    /// <summary>Part of a spawner is none yet.</summary>
    [Fact]
    public void WhoHasOnlyAPieceOfTheSpawnerStillGetsItsBox()
    {
        Arrange(user => user.Level = 9, new() { SetID = 30, Level = 1 });
        if (User.NewItemBoxEntity.ClaimedNewItemBoxSetIds.Count == 0)
            Tap("HomeButton");
        Assert.Equal("202 203 204 205 206", Boxes);

        // One that rests on its shelf is hers all the same.
        Game.Master.BoardEntity.Inventory.SpawnerItems = [new() { ItemEntity = ItemEntityFactory.Create(new(30, 4), "extra") }];
        User.NewItemBoxEntity.ClaimedNewItemBoxSetIds.Clear();
        Assert.Equal([203, 204, 205, 206], Icon.GrantMissedBoxes().Select(box => box.SetID));
    }

    [Fact]
    public void MissedBoxesAreMadeUpUnlessTheirSpawnerIsOwnedAndTheLastRetiresTheIcon()
    {
        Arrange(user => user.Level = 9, new() { SetID = 30, Level = 4 });
        if (User.NewItemBoxEntity.ClaimedNewItemBoxSetIds.Count == 0)
            Tap("HomeButton");
        Assert.Equal("203 204 205 206", Boxes);
        Assert.True(Icon.IsVisible());

        LevelUp();
        WaitForPopup();
        Tap("ContinueButton");
        Assert.Equal("203 204 205 206 207", Boxes);
        Assert.False(Icon.IsVisible());
    }

    private static Sprite ImageOf(int set, int level) => CurrentGame.MainBoardData.GetExactItemData(set, level)!.Image!;

    private DiscoveryBoxPopup WaitForPopup()
    {
        Game.RunUntil(
            () => PopupManager.FindActivePopup<DiscoveryBoxPopup>() is { IsOpeningAnimationFinished: true } && Game.AcceptsInput,
            30
        );
        return PopupManager.FindActivePopup<DiscoveryBoxPopup>()!;
    }

    private void LevelUp()
    {
        FillBar(extra: 0);
        TapUntilLevelRises();
    }
}
