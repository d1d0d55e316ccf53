namespace RibbonRoom;

/// <summary>A character in the collection.</summary>
public partial class MetaVisitData
{
    public int EventIndex;
    public int Level;
    public string Name = "";

    /// <summary>
    /// The first level whose character has the same name. The text of the name is stored under this level, because names are reused.
    /// </summary>
    public int NameLevel;

    /// <summary>The suffix of the text keys for the character's story. Guests share the stories of their themes.</summary>
    public string StoryKeySuffix = "";

    public List<string> IntroTextKeys = [],
        NewRoomTextKeys = [];
    public Color CardColor = Color.White;
    public MetaCharacterData CharacterVisuals = null!;
    public List<MetaTaskItemData> Tasks = [];

    public CharacterPicture PictureBeforeMakeover => CharacterVisuals.GetPicture(Outfit.BeforeMakeover, Postures.Unhappy);
    public CharacterPicture PictureAfterMakeover => CharacterVisuals.GetPicture(Outfit.CreateAfterTasks(Tasks, 0), Postures.Happy);

    public string GetCharacterName() => LocalizedTexts.Find($"key_charname_{NameLevel}") ?? Name;

    public string GetStoryTitle() => Localizer.GetText($"key_char_visit_title_{StoryKeySuffix}");

    public string GetStoryText() => Localizer.GetText($"key_char_visit_text_{StoryKeySuffix}", GetCharacterName());

    public string GetEpisodeTitle() => $"{Localizer.GetText("key_episode")} {Level}";
}
