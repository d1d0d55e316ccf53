/*
 * Shows a player in a row of the recycling list, or in the copy pinned below it. The list calls
 * OnRowShown and the popup calls ShowCurrentPlayer; both pass through ShowPlayer, which hands the
 * rank to ShowRank. Cells are reused, so each call sets both sides of every switch, such as the
 * two backgrounds.
 */
namespace RibbonRoom;

/// <summary>Draws one row of the leaderboard: rank, house, name and level.</summary>
public sealed class LeaderboardRow : RecyclingListCell
{
    private const int LastRankWithMedal = 3,
        PlayerHouseSpriteCount = 6;

    public Node RowContent = null!;
    public Node Background = null!;
    public Node CurrentPlayerRowBackground = null!;
    public Picture MedalPicture = null!;
    public Label RankText = null!;
    public Label RankTextOnMedal = null!;
    public Picture PlayerHousePicture = null!;
    public Label PlayerNameText = null!;
    public Label PlayerLevelText = null!;

    public override void OnRowShown(int index, RecyclingListRowModel model)
    {
        var row = (LeaderboardRowModel)model;
        RowContent.SetActive(row.RankedPlayer != null);
        if (row.RankedPlayer is { } player)
            ShowPlayer(row.Rank, player.display_name, player.level, row.IsCurrentPlayer);
    }

    public void ShowCurrentPlayer(int rank, string playerName, int playerLevel) =>
        ShowPlayer(rank, playerName, playerLevel, isCurrentPlayer: true);

    private void ShowPlayer(int rank, string playerName, int playerLevel, bool isCurrentPlayer)
    {
        Background.SetActive(!isCurrentPlayer);
        CurrentPlayerRowBackground.SetActive(isCurrentPlayer);
        ShowRank(rank);
        PlayerHousePicture.Sprite = Sprite.Get($"town/house-{GetPlayerHouseSpriteNumber(playerName)}");
        // Only the player's own row replaces an empty name; another player's empty name stays
        // empty.
        PlayerNameText.Text = playerName == "" && isCurrentPlayer ? Localizer.GetText("key_town_you") : playerName;
        PlayerLevelText.Text = $"{Localizer.GetText("key_level")} {playerLevel}";
    }

    private void ShowRank(int rank)
    {
        var hasMedal = rank is > 0 and <= LastRankWithMedal;
        MedalPicture.Node.SetActive(hasMedal);
        RankText.Node.SetActive(!hasMedal);
        // Medal sprites are requested for ranks 1 to 3 only; rank 0 or 4 shows the plain number.
        if (hasMedal)
            MedalPicture.Sprite = Sprite.Get($"town/medal-{rank}");
        RankText.Text = NumberFormatter.Format(rank);
        RankTextOnMedal.Text = NumberFormatter.Format(rank);
    }

    /// <summary>
    /// Derives the house from the name alone, so a name keeps its house when its rank changes. The
    /// remainder taken at each letter keeps the hash small enough never to overflow. "Bo" gives 66
    /// * 31 + 111 = 2157, and 2157 % 6 + 1 = 4; an empty name gives 1.
    /// </summary>
    private static int GetPlayerHouseSpriteNumber(string playerName)
    {
        var hash = 0;
        foreach (var letter in playerName)
            hash = (hash * 31 + letter) % 9973;
        return hash % PlayerHouseSpriteCount + 1;
    }
}
