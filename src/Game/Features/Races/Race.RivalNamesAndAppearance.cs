namespace RibbonRoom;

// Gives the rivals new names, appearances and speeds for each sprint.
public sealed partial class Race
{
    /// <summary>
    /// If fewer unused names than this are left, the rivals keep their old names. Otherwise, the same few names would return too often.
    /// </summary>
    private const int MinUnusedNamesForRenamingBots = 20;

    /// <summary>
    /// Puts the rivals back to the start with new appearances. They become faster if the player won a chest in the previous sprint.
    /// </summary>
    public void PrepareBotsForSprint()
    {
        var playersLastRank = Player.SavedRacer.HistoryRank.LastOrDefault();
        var hasWonChest = playersLastRank is >= 1 and <= ChestCount;
        var rankFactor = hasWonChest ? _botConfig.RankedBasedValues[playersLastRank - 1] : 1;
        ResetProgressAndSpeedOfBots(playersLastRank, rankFactor, _botConfig.Amplifier);
    }

    private void ResetProgressAndSpeedOfBots(int previousPlayerRank, float rankSpeedFactor, float sprintSpeedFactor)
    {
        var botAppearances = Enum.GetValues<RacerAppearance>().Where(appearance => appearance != RacerAppearance.User);
        var shuffledAppearances = botAppearances.OrderBy(_ => Rng.NextFloat).ToList();
        var botNames = TakeRandomBotNames();
        foreach (var (i, bot) in Bots.Index())
        {
            bot.ResetProgress();
            bot.PickSpeedForNextSprint(previousPlayerRank, rankSpeedFactor, sprintSpeedFactor);
            bot.SetAppearance(shuffledAppearances[i]);
            if (i < botNames.Count)
                bot.SavedRacer.NameText = botNames[i];
        }
    }

    /// <summary>
    /// Picks names from the shared list and removes them there, so that no name is used twice before the game is restarted.
    /// </summary>
    private static List<string> TakeRandomBotNames()
    {
        var unusedNames = GameRoot.Instance?.BotNameList.GetNames() ?? [];
        if (unusedNames.Count < MinUnusedNamesForRenamingBots)
            return [];
        var takenNames = unusedNames.OrderBy(_ => Rng.NextFloat).Take(BotCount).ToList();
        unusedNames.RemoveAll(takenNames.Contains);
        return takenNames;
    }
}
