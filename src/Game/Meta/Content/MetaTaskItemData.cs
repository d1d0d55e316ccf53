namespace RibbonRoom;

/// <summary>The authored side of a makeover task: what it takes off, what it puts on and what it lets the player choose.</summary>
public partial class MetaTaskItemData
{
    public int Level;
    public int TaskNo;
    public Sprite? TaskImage;
    public bool HasOptions;
    public CharacterAnimationName Animation;

    /// <summary>From the start of the animation to the change of skins; below 0 they change at its end.</summary>
    public int SkinChangeDelayMs;
    public List<string> RemovedSkins = [];
    public List<string> AddedSkins = [];
    public List<string> SkinsRemovedByAnyOption = [];
    public List<string> FirstOptionSkins = [];
    public List<string> SecondOptionSkins = [];
    public List<string> ThirdOptionSkins = [];

    /// <summary>The piece of the character that an option's button shows, with the option on her.</summary>
    public Rect OptionPreviewCrop;
    public bool IsClothes;

    public int OptionCount =>
        ThirdOptionSkins.Count > 0 ? 3
        : SecondOptionSkins.Count > 0 ? 2
        : HasOptions ? 1
        : 0;

    public IEnumerable<string> AllRemovedSkins => RemovedSkins.Concat(SkinsRemovedByAnyOption);

    public IEnumerable<string> GetAddedSkins(int optionIndex) => AddedSkins.Concat(HasOptions ? GetOptionSkins(optionIndex) : []);

    public List<string> GetOptionSkins(int optionIndex) =>
        optionIndex switch
        {
            0 => FirstOptionSkins,
            1 => SecondOptionSkins,
            _ => ThirdOptionSkins,
        };

    public List<string> GetSkinsOfOtherOptions(int optionIndex) =>
        [.. Enumerable.Range(0, 3).Where(other => other != optionIndex).SelectMany(GetOptionSkins)];
}

/// <summary>The task animations of a character, each a node of that name in her view.</summary>
public enum CharacterAnimationName
{
    None,
    Anim_1,
    Anim_3,
    Anim_2,
    Anim_4,
    Anim_5,
    Anim_6,
    Anim_7,
    Anim_8,
    Anim_9,
}
