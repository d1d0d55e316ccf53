/*
 * Fills a row either from the scroll list, through OnScrollRecycle, or directly through
 * InitializeSelf; both end in Draw. A row without a player only hides its content. Draw sets each
 * picture and text that it shows, so nothing remains from the player that the row showed before.
 */
namespace RibbonRoom;

/// <summary>Draws one row: place, house, name and level.</summary>
public sealed class LeaderboardItemController : BaseRecycleScrollItem
{
    private const int Medals = 3,
        Houses = 6;

    public Node Content = null!;
    public Node Bg = null!;
    public Node BgSelf = null!;
    public Picture RankImage = null!;
    public Label RankCount = null!;
    public Label MedalCount = null!;
    public Picture House = null!;
    public Label Name = null!;
    public Label Level = null!;

    public override void OnScrollRecycle(int index, BaseRecycleScrollModel model)
    {
        var row = (LeaderboardItemModel)model;
        Content.SetActive(row.LeaderboardItemEntity != null);
        if (row.LeaderboardItemEntity is { } player)
            Draw(row.Order, player.display_name, player.level, row.IsSelf);
    }

    public void InitializeSelf(int place, string name, int level) => Draw(place, name, level, isSelf: true);

    private void Draw(int place, string name, int level, bool isSelf)
    {
        var hasMedal = place is > 0 and <= Medals;
        Bg.SetActive(!isSelf);
        BgSelf.SetActive(isSelf);
        RankImage.Node.SetActive(hasMedal);
        RankCount.Node.SetActive(!hasMedal);
        if (hasMedal)
            RankImage.Sprite = Sprite.Get($"town/medal-{place}");
        RankCount.Text = MedalCount.Text = $"{place}";
        // The name is hashed to a house from 1 to 6, so the same name gets the same house. "Al"
        // gives 65 * 31 + 108 = 2123, and 2123 % 6 + 1 = 6.
        House.Sprite = Sprite.Get($"town/house-{name.Aggregate(0, (sum, letter) => (sum * 31 + letter) % 9973) % Houses + 1}");
        Name.Text = name == "" && isSelf ? Localizer.Text("key_town_you") : name;
        Level.Text = $"{Localizer.Text("key_level")} {level}";
    }
}
