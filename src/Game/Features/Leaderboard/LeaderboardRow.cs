namespace RibbonRoom;

/// <summary>Draws one row of the leaderboard: rank, house, name and level.</summary>
public sealed class LeaderboardRow : BaseRecycleScrollItem
{
    private const int LastRankWithMedal = 3,
        HouseSpriteCount = 6;

    public Node RowContent = null!;
    public Node Background = null!;
    public Node OwnRowBackground = null!;
    public Picture MedalPicture = null!;
    public Label RankText = null!;
    public Label MedalRankText = null!;
    public Picture HousePicture = null!;
    public Label PlayerNameText = null!;
    public Label LevelText = null!;

    public override void OnRowShown(int index, BaseRecycleScrollModel model)
    {
        var row = (LeaderboardRowModel)model;
        RowContent.SetActive(row.RankedPlayer != null);
        if (row.RankedPlayer is { } player)
            ShowPlayer(row.Rank, player.display_name, player.level, row.IsOwnRow);
    }

    public void ShowOwnRow(int rank, string name, int level) => ShowPlayer(rank, name, level, isOwnRow: true);

    private void ShowPlayer(int rank, string name, int level, bool isOwnRow)
    {
        var hasMedal = rank is > 0 and <= LastRankWithMedal;
        Background.SetActive(!isOwnRow);
        OwnRowBackground.SetActive(isOwnRow);
        MedalPicture.Node.SetActive(hasMedal);
        RankText.Node.SetActive(!hasMedal);
        if (hasMedal)
            MedalPicture.Sprite = Sprite.Get($"town/medal-{rank}");
        RankText.Text = $"{rank}";
        MedalRankText.Text = $"{rank}";
        HousePicture.Sprite = Sprite.Get($"town/house-{GetHouseSpriteNumber(name)}");
        PlayerNameText.Text = name == "" && isOwnRow ? Localizer.GetText("key_town_you") : name;
        LevelText.Text = $"{Localizer.GetText("key_level")} {level}";
    }

    private static int GetHouseSpriteNumber(string playerName)
    {
        var hash = 0;
        foreach (var letter in playerName)
            hash = (hash * 31 + letter) % 9973;
        return hash % HouseSpriteCount + 1;
    }
}
