/*
 * Checks an item bubble opened from a reward picture: where its panel and arrow land, what opens
 * it and what closes it. Most cases go through Open, which places and initialises a picture,
 * clicks its info controller, advances the bench and returns both nodes for measuring. The icon
 * case builds its own picture, because there a real tap has to do the opening.
 */
namespace Tests.UiTests;

public class ItemBubbleTests : UiBench
{
    private static BaseRewardImage.UIInfo Entry => new() { SpriteAsset = Sprite.Get("gem"), AmountString = "5" };

    /// <summary>
    /// A picture low on the screen (y -1000) gets its panel above, one near the top (y 1100) below;
    /// in the middle, 5 or 9 rewards still open above.
    /// </summary>
    [Theory]
    [InlineData(-480, -1000, 3, true)]
    [InlineData(480, 1100, 3, false)]
    [InlineData(0, 0, 5, true)]
    [InlineData(-100, 0, 9, true)]
    public void The_bubble_opens_on_the_free_side_of_its_picture_and_stays_on_screen(float x, float y, int rewards, bool above)
    {
        var (picture, bubble) = Open(new(x, y), new() { UIInfoList = [.. Enumerable.Repeat(Entry, rewards)] });
        var panel = bubble.BackgroundImage.Node.WorldRect;
        // Two opposite corners inside the view put the whole rectangle inside it.
        Assert.True(Camera.CurrentView.Contains(panel.Min) && Camera.CurrentView.Contains(panel.Max));
        Assert.False(panel.Overlaps(picture.WorldRect));
        Assert.Equal(above, panel.Center.Y > picture.WorldPosition.Y);
        // The arrow must keep the picture's X even where the panel is pushed sideways to stay on
        // screen.
        Assert.Equal(picture.WorldPosition.X, bubble.ArrowImage.Node.WorldPosition.X, 0.01f);

        Bench.Tap(new Vector2(20, 1800));
        Assert.False(bubble.Node.Active);
    }

    [Fact]
    public void The_icon_opens_it_also_where_it_sticks_out_of_the_picture()
    {
        var picture = Create<BaseRewardImage>("BaseRewardImage");
        picture.Init(Entry with { CustomRewardInfo = new ItemBubbleInfo { UIInfoList = [Entry], OpenInfoIcon = true } });
        Bench.Step(0.1f);
        var icon = picture.InfoImageObject!.WorldRect;
        // Without this overhang the tap below would not test the protruding part.
        Assert.True(icon.Max.Y > picture.Node.WorldRect.Max.Y);
        Bench.Tap(Camera.ToScreen(new(icon.Center.X, icon.Max.Y - icon.Height / 10)));
        Assert.True(picture.Node.GetInChildren<ItemBubbleInfoController>()!.Node.Active);
    }

    [Fact]
    public void Its_record_can_move_the_panel_and_place_the_arrow()
    {
        var usual = Open(Vector2.Zero, new() { UIInfoList = [Entry] }).Bubble;
        var moved = Open(
            Vector2.Zero,
            new()
            {
                UIInfoList = [Entry],
                BackgroundAnchorPos = new(40, 70),
                OverrideBackgroundArrowAnchorPos = true,
                BackgroundArrowAnchorPos = new(-60, 5),
            }
        ).Bubble;
        // The record's panel offset is added to the computed position, whereas the arrow's
        // replaces it outright.
        Assert.Equal(usual.BackgroundImage.Node.Position + new Vector2(40, 70), moved.BackgroundImage.Node.Position);
        Assert.Equal(new Vector2(-60, 5), moved.ArrowImage.Node.AnchoredPosition);
    }

    private (Node Picture, ItemBubbleInfoController Bubble) Open(Vector2 place, ItemBubbleInfo info)
    {
        var picture = Create<BaseRewardImage>("BaseRewardImage");
        picture.Node.Position = place;
        picture.Init(Entry with { CustomRewardInfo = info });
        picture.InfoController.OnClicked();
        Bench.Step(0.3f);
        return (picture.Node, picture.Node.GetInChildren<ItemBubbleInfoController>()!);
    }
}
