namespace RibbonRoom;

// The friends of the home screen, from the first one that does not come with the game.
public sealed partial class ContentDownloader
{
    private static int CharacterCount => Master.MainBoardData.MetaData.Characters.Count;

    /// <summary>Whether the character can be shown with what is here.</summary>
    public static bool CanShowCharacter(int level) => IsCharacterBuiltIn(level) || Packs.IsAvailable(GetCharacterLabel(level));

    /// <summary>Fetches a character while the player looks on.</summary>
    /// <param name="level">Beyond the last character, the last.</param>
    /// <param name="onProgress">Hears the share that has come.</param>
    public async Task<bool> DownloadCharacter(int level, Action<float> onProgress)
    {
        var isConnected = await CheckConnection();
        if (!isConnected)
            return false;
        var label = GetCharacterLabel(Math.Min(level, CharacterCount));
        return await Download([label], "splash", onProgress);
    }

    /// <summary>Once the board is there, and with each friend that is finished, the next character comes by herself.</summary>
    public void DownloadNextCharacter()
    {
        if (!Packs.HasHost)
            return;
        var nextLevel = CurrentGame.Player!.Meta.MetaLevel + 1;
        if (nextLevel <= CharacterCount && !IsCharacterBuiltIn(nextLevel))
            DownloadContent(GetCharacterLabel(nextLevel)).FireAndForget();
    }

    private static bool IsCharacterBuiltIn(int level) => level < Master.GameConfig.FirstMetaContentLevel;

    /// <summary>The player's character, and the last one already while she waits for her: nobody comes after.</summary>
    private static IEnumerable<string> GetCharacterLabelsForSplash(MetaEntity meta)
    {
        var level = meta.MetaLevel;
        var isLastCharacterNext = meta.WaitingNewCharacter && level + 1 == CharacterCount;
        int[] neededLevels = isLastCharacterNext ? [level, level + 1] : [level];
        return neededLevels.Where(needed => needed <= CharacterCount && !IsCharacterBuiltIn(needed)).Select(GetCharacterLabel);
    }
}
