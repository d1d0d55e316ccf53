namespace Tests.UiTests;

public class ItemBubbleTests : UiBench
{
    [Theory]
    [InlineData(-480, -1000, 3, true)]
    [InlineData(480, 1100, 3, false)]
    [InlineData(0, 0, 5, true)]
    [InlineData(-100, 0, 9, true)]
    public void The_bubble_opens_on_the_free_side_of_its_picture_and_stays_on_screen(float x, float y, int rewards, bool above)
    {
        var picture = Create<BaseRewardImage>("BaseRewardImage");
        picture.Node.Position = new(x, y);
        var entry = new BaseRewardImage.UIInfo { SpriteAsset = Sprite.Get("gem"), AmountString = "5" };
        picture.Init(entry with { CustomRewardInfo = new ItemBubbleInfo { UIInfoList = [.. Enumerable.Repeat(entry, rewards)] } });
        picture.InfoController.OnClicked();
        Bench.Step(0.3f);

        var bubble = picture.Node.GetInChildren<ItemBubbleInfoController>()!;
        var panel = bubble.BackgroundImage.Node.WorldRect;
        Assert.True(Camera.CurrentView.Contains(panel.Min) && Camera.CurrentView.Contains(panel.Max));
        Assert.False(panel.Overlaps(picture.Node.WorldRect));
        Assert.Equal(above, panel.Center.Y > picture.Node.WorldPosition.Y);
        Assert.Equal(picture.Node.WorldPosition.X, bubble.ArrowImage.Node.WorldPosition.X, 0.01f);

        Bench.Tap(new Vector2(20, 1800));
        Assert.False(bubble.Node.Active);
    }
}
