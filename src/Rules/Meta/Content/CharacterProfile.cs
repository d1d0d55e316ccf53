namespace RibbonRoom;

/// <summary>A character in the collection.</summary>
public partial class CharacterProfile
{
    public int EventIndex;
    public int CharacterLevel;
    public string Name = "";

    /// <summary>The level of the first character with the same name. The text of the name is stored under this level.</summary>
    public int FirstCharacterLevelWithSameName;

    /// <summary>The last part of the text keys for the character's story.</summary>
    public string StoryKeySuffix = "";

    public List<string> IntroTextKeys = [],
        NewRoomTextKeys = [];
    public Color CardColor = Color.White;
    public CharacterVisuals CharacterVisuals = null!;
    public List<MakeoverTaskVisuals> TaskVisuals = [];

    public CharacterAppearance AppearanceBeforeMakeover => CharacterVisuals.GetAppearance(Outfit.BeforeMakeover, Postures.Unhappy);
    public CharacterAppearance AppearanceAfterMakeover =>
        CharacterVisuals.GetAppearance(Outfit.CreateForCompletedTasks(TaskVisuals, 0), Postures.Happy);

    public string GetCharacterName() => LocalizedTexts.Find($"key_charname_{FirstCharacterLevelWithSameName}") ?? Name;

    public string GetStoryTitle() => Localizer.GetText($"key_char_visit_title_{StoryKeySuffix}");

    public string GetStoryText() => Localizer.GetText($"key_char_visit_text_{StoryKeySuffix}", GetCharacterName());

    public string GetEpisodeNumberText() => $"{Localizer.GetText("key_episode")} {CharacterLevel}";
}
