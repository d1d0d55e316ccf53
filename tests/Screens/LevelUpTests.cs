namespace Tests.ScreensTests;

public class LevelUpTests : ScreenTest
{
    [Fact]
    public void TheLevelRisesAtTheDismissalAndKeepsTheExperienceLeftOver()
    {
        FillBar(extra: 3);
        Assert.Equal(1, User.Level);
        DismissChest();
        Assert.Equal((2, 3), (User.Level, User.LevelXP));
        var avatar = TopBar.AvatarButtonController!;
        Assert.Equal("2", avatar.LevelText.Text);
        Assert.Equal(3f / XpBars.CurrentLevel(User)!.TotalXP, avatar.LevelProgressFillImage!.GetFillValue(), 2);
        Assert.Equal($"{User.Coin} {User.Gem} {User.Energy}", $"{TopBar.CoinText.Text} {TopBar.GemText.Text} {TopBar.EnergyText.Text}");
    }

    [Fact]
    public void AnOutgrownChainIsOfferedAndTradedForItsGift()
    {
        var link = Game.Master.MasterFeatureHandler.ItemChainManager.GetItemLinkWithItemSet(11)!;
        Arrange(user => user.Level = link.ArchiveLevel - 1, new() { SetID = 11, Level = 5 });
        FillBar(extra: 0);
        DismissChest();
        // A timed order that asks for the chain holds the offer back until it has run out.
        Game.MoveClock(2 * 3600);
        Tap("PlayButton");
        Assert.Equal(nameof(ArchivePopup), Game.PopupName);
        Tap(Anywhere);
        Assert.True(Assert.Single(Game.Master.BoardEntity.Inventory.ArchiveTaskItems!).Activated);

        Tap("ArchiveTaskScrollableIconPresenter/Button");
        Tap(Anywhere);
        Assert.False(Sees("ArchiveTaskScrollableIconPresenter/Button"));
        Assert.Null(Game.ItemAt(3, 4));
        Game.Reopen();
        Assert.Null(SavedMiddle);
        Assert.Single(User.ActiveRewards, reward => reward.SetID == 125);
    }

    private void DismissChest()
    {
        TapUntilLevelRises();
        Settle();
    }
}
