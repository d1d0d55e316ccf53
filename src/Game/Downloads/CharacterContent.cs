namespace RibbonRoom;

/// <summary>Downloads the characters that are not built into the game.</summary>
public sealed class CharacterContent(ContentDownloader downloader)
{
    private const string PackLabelPrefix = "Char";

    private static int GameCharacterCount => CurrentGame.MainBoardData.MakeoverData.Characters.Count;

    public static string GetPackLabel(int characterLevel) => $"{PackLabelPrefix}{characterLevel}";

    public static bool IsAvailable(int characterLevel) =>
        IsBuiltIn(characterLevel) || ContentPacks.IsPackReadyToUse(GetPackLabel(characterLevel));

    /// <summary>
    /// Returns the pack label of the current character. If the player is waiting for the last character, its label is returned too.
    /// </summary>
    public static IEnumerable<string> GetPackLabelsForStartup(MetaEntity meta)
    {
        var level = meta.MetaLevel;
        var isLastCharacterNext = meta.WaitingNewCharacter && level + 1 == GameCharacterCount;
        int[] neededLevels = isLastCharacterNext ? [level, level + 1] : [level];
        return neededLevels.Where(needed => needed <= GameCharacterCount && !IsBuiltIn(needed)).Select(GetPackLabel);
    }

    /// <summary>Downloads a character while the player waits.</summary>
    /// <param name="characterLevel">The character's level. For a level beyond the last character, the last character is downloaded.</param>
    /// <param name="onProgress">Receives the downloaded fraction, from 0 to 1.</param>
    public Task<bool> Download(int characterLevel, Action<float> onProgress) =>
        downloader.DownloadWhilePlayerWaits([GetPackLabel(Math.Min(characterLevel, GameCharacterCount))], onProgress);

    /// <summary>Starts to download the next character in the background.</summary>
    public void DownloadNextCharacter()
    {
        if (!ContentPacks.HasDownloadHost)
            return;
        var nextLevel = CurrentGame.Player!.Meta.MetaLevel + 1;
        if (nextLevel <= GameCharacterCount && !IsBuiltIn(nextLevel))
            downloader.DownloadContent(GetPackLabel(nextLevel)).FireAndForget();
    }

    private static bool IsBuiltIn(int characterLevel) => characterLevel < CurrentGame.GameConfig.FirstMetaContentLevel;
}
