namespace RibbonRoom;

// Downloads the characters of the home screen that are not built into the game.
public sealed partial class ContentDownloader
{
    private static int CharacterCount => Master.MainBoardData.MetaData.Characters.Count;

    public static bool IsCharacterContentAvailable(int level) =>
        IsCharacterBuiltIn(level) || ContentPacks.IsReadyToUse(GetCharacterContentLabel(level));

    /// <summary>Downloads a character while the player waits.</summary>
    /// <param name="level">The character's level. For a level beyond the last character, the last character is downloaded.</param>
    /// <param name="onProgress">Receives the downloaded fraction, from 0 to 1.</param>
    public async Task<bool> DownloadCharacter(int level, Action<float> onProgress)
    {
        var isConnected = await CheckConnection();
        if (!isConnected)
            return false;
        var label = GetCharacterContentLabel(Math.Min(level, CharacterCount));
        return await DownloadContentWithLabels([label], "splash", onProgress);
    }

    /// <summary>
    /// Starts to download the next character in the background. Called when the board has loaded and whenever a character is finished.
    /// </summary>
    public void DownloadNextCharacter()
    {
        if (!ContentPacks.HasDownloadHost)
            return;
        var nextLevel = CurrentGame.Player!.Meta.MetaLevel + 1;
        if (nextLevel <= CharacterCount && !IsCharacterBuiltIn(nextLevel))
            DownloadContent(GetCharacterContentLabel(nextLevel)).FireAndForget();
    }

    private static bool IsCharacterBuiltIn(int level) => level < Master.GameConfig.FirstMetaContentLevel;

    /// <summary>
    /// Returns the content label of the current character. If the player is waiting for the last character, its label is returned as well.
    /// </summary>
    private static IEnumerable<string> GetCharacterContentLabelsForSplash(MetaEntity meta)
    {
        var level = meta.MetaLevel;
        var isLastCharacterNext = meta.WaitingNewCharacter && level + 1 == CharacterCount;
        int[] neededLevels = isLastCharacterNext ? [level, level + 1] : [level];
        return neededLevels.Where(needed => needed <= CharacterCount && !IsCharacterBuiltIn(needed)).Select(GetCharacterContentLabel);
    }
}
