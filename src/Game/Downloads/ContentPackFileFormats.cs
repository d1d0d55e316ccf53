/*
 * Maps the name of a pack's folder to a check that receives a file's path and text. The parsed
 * results are discarded: a check reports a bad file only by throwing, and one that returns accepts
 * it. Folders with several kinds of files choose the parser by path, and fall back to plain JSON
 * parsing.
 */
using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>
/// Checks the files of a downloaded pack by reading them as the game will. A pack with an unreadable file is rejected, so it cannot prevent
/// the game from starting.
/// </summary>
internal static class ContentPackFileFormats
{
    /// <summary>
    /// Event folders numbered from here on hold board weeks: events/10000/event.json must parse as
    /// a board week theme, while events/9999/event.json only has to be valid JSON.
    /// </summary>
    private const int FirstBoardWeekId = 10000;

    public static readonly IReadOnlyDictionary<string, Action<string, string>> FileValidatorsByFolder = new Dictionary<
        string,
        Action<string, string>
    >
    {
        ["albums"] = (_, text) => CardAlbumContent.Parse(text),
        ["challenge"] = ValidateChallengeFile,
        ["events"] = ValidateEventFile,
        ["figures"] = (_, text) => FigureData.ThrowIfInvalid(text),
        ["makeover"] = ValidateMakeoverFile,
        ["seasons"] = (_, text) => SeasonThemeLoader.ParseTheme(text),
        ["texts"] = (_, text) => LocalizedTexts.ParseLanguageFile(text),
    };

    /// <summary>
    /// The fallback needs a JSON object at the root, so an array throws here, although the
    /// fallbacks for events and makeover accept one.
    /// </summary>
    private static void ValidateChallengeFile(string filePath, string fileContent)
    {
        if (filePath.EndsWith("-items.json", StringComparison.Ordinal))
            ValidateItemFile(fileContent);
        else if (filePath.EndsWith("concepts.json", StringComparison.Ordinal))
            DailyChallengeContent.ParseChallenges(fileContent);
        else
            JObject.Parse(fileContent);
    }

    private static void ValidateEventFile(string filePath, string fileContent)
    {
        // The patterns match exactly three path segments, so a file placed higher or deeper gets
        // only the JSON check of the default case.
        switch (filePath.Split('/'))
        {
            case [_, _, "items.json"]:
                ValidateItemFile(fileContent);
                break;
            case [_, _, "tune.json"]:
                SoundDefinitions.ParseSoundRecipe(fileContent);
                break;
            case [_, _, "board.json"]:
                // The board's items may be part of another pack.
                BoardDataLoader.ReadBoardOfBoardWeek(fileContent, file => Assets.ReadTextOrNull(file) ?? "[]");
                break;
            // A folder name that is not a number fails TryParse and reaches the default case
            // instead of throwing.
            case [_, var index, "event.json"] when int.TryParse(index, out var number) && number >= FirstBoardWeekId:
                BoardDataLoader.ParseBoardWeekThemeData(fileContent);
                break;
            default:
                JToken.Parse(fileContent);
                break;
        }
    }

    private static void ValidateMakeoverFile(string filePath, string fileContent)
    {
        if (filePath == "makeover/wardrobe.json")
            MakeoverDataBuilder.Parse(fileContent);
        else
            JToken.Parse(fileContent);
    }

    private static void ValidateItemFile(string fileContent) => ItemSetReader.ReadItemSetsAndBoardDictionaryNames(fileContent);
}
