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
    public async Task<bool> DownloadCharacter(int level, Action<float> onProgress) =>
        await CheckConnection() && await Download([GetCharacterLabel(Math.Min(level, CharacterCount))], "splash", onProgress);

    /// <summary>Once the board is there, and with each friend that is finished, the next character comes by herself.</summary>
    public void DownloadNextCharacter()
    {
        if (Packs.HasHost && CurrentGame.Player!.Meta.MetaLevel + 1 is var next && next <= CharacterCount && !IsCharacterBuiltIn(next))
            DownloadContent(GetCharacterLabel(next)).FireAndForget();
    }

    private static bool IsCharacterBuiltIn(int level) => level < Master.GameConfig.FirstMetaContentLevel;

    /// <summary>The player's character, and the last one already while she waits for her: nobody comes after.</summary>
    private static IEnumerable<string> GetCharacterLabelsForSplash(MetaEntity meta) =>
        Enumerable
            .Range(meta.MetaLevel, meta.WaitingNewCharacter && meta.MetaLevel + 1 == CharacterCount ? 2 : 1)
            .Where(level => level <= CharacterCount && !IsCharacterBuiltIn(level))
            .Select(GetCharacterLabel);
}
