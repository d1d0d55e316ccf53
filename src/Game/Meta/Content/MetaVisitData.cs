namespace RibbonRoom;

/// <summary>A character as the collection lists her.</summary>
public partial class MetaVisitData
{
    public int EventIndex;
    public int Level;
    public string Name = "";

    /// <summary>The first level whose friend bears this name: names come round again.</summary>
    public int Namesake;

    /// <summary>The end of the keys of her story's texts. Guests share the stories of their themes.</summary>
    public string Story = "";

    /// <summary>Text keys.</summary>
    public List<string> IntroText = [],
        BackgroundChangeText = [];
    public Color MetaCollectionBackground = Color.White;
    public MetaCharacterData Character = null!;
    public List<MetaTaskItemData> Makeover = [];

    public CharacterPicture MetaCollectionUncompleteCharacterProfile => Character.GetPicture(Outfit.Untouched, Postures.Unhappy);
    public CharacterPicture MetaCollectionCompleteCharacterProfile => Character.GetPicture(Outfit.After(Makeover, 0), Postures.Happy);

    public string GetName() => LocalizedTexts.Find($"key_charname_{Namesake}") ?? Name;

    public string GetStoryTitle() => Localizer.Text($"key_char_visit_title_{Story}");

    public string GetStoryText() => Localizer.Text($"key_char_visit_text_{Story}", GetName());

    public string GetEpisode() => $"{Localizer.Text("key_episode")} {Level}";
}
