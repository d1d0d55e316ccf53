namespace RibbonRoom;

// Downloads the characters that are not built into the game.
public sealed partial class ContentDownloader
{
    private static int GameCharacterCount => GameRoot.MainBoardData.MakeoverData.Characters.Count;

    public static bool IsCharacterContentAvailable(int characterLevel) =>
        IsCharacterContentBuiltIn(characterLevel) || ContentPacks.IsPackReadyToUse(GetCharacterPackLabel(characterLevel));

    /// <summary>Downloads a character while the player waits.</summary>
    /// <param name="characterLevel">The character's level. For a level beyond the last character, the last character is downloaded.</param>
    /// <param name="onProgress">Receives the downloaded fraction, from 0 to 1.</param>
    public async Task<bool> DownloadCharacterContent(int characterLevel, Action<float> onProgress)
    {
        var isConnected = await CheckContentHostConnection();
        if (!isConnected)
            return false;
        var label = GetCharacterPackLabel(Math.Min(characterLevel, GameCharacterCount));
        return await DownloadContentWithLabels([label], "splash", onProgress);
    }

    /// <summary>Starts to download the next character in the background.</summary>
    public void DownloadContentOfNextCharacter()
    {
        if (!ContentPacks.HasDownloadHost)
            return;
        var nextLevel = CurrentGame.Player!.Meta.MetaLevel + 1;
        if (nextLevel <= GameCharacterCount && !IsCharacterContentBuiltIn(nextLevel))
            DownloadContent(GetCharacterPackLabel(nextLevel)).FireAndForget();
    }

    private static bool IsCharacterContentBuiltIn(int characterLevel) => characterLevel < GameRoot.GameConfig.FirstMetaContentLevel;

    /// <summary>
    /// Returns the pack label of the current character. If the player is waiting for the last character, its label is returned too.
    /// </summary>
    private static IEnumerable<string> GetCharacterPackLabelsForStartup(MetaEntity meta)
    {
        var level = meta.MetaLevel;
        var isLastCharacterNext = meta.WaitingNewCharacter && level + 1 == GameCharacterCount;
        int[] neededLevels = isLastCharacterNext ? [level, level + 1] : [level];
        return neededLevels
            .Where(needed => needed <= GameCharacterCount && !IsCharacterContentBuiltIn(needed))
            .Select(GetCharacterPackLabel);
    }
}
