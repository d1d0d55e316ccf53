namespace RibbonRoom;

/// <summary>The visual part of a makeover task: the skins that it removes and adds, and its options.</summary>
public partial class MakeoverTaskVisuals
{
    public int CharacterLevel;
    public int TaskNo;
    public Sprite? TaskImage;
    public bool HasOptions;
    public MakeoverTaskAnimationName TaskAnimationName;

    /// <summary>
    /// The time from the start of the animation to the change of skins. If negative, the skins change at the end of the animation.
    /// </summary>
    public int SkinChangeDelayMs;
    public List<string> RemovedSkins = [];
    public List<string> AddedSkins = [];
    public List<string> SkinsRemovedByAnyOption = [];
    public List<string> FirstOptionSkins = [];
    public List<string> SecondOptionSkins = [];
    public List<string> ThirdOptionSkins = [];

    /// <summary>The part of the character that an option's button shows.</summary>
    public Rect OptionPreviewCrop;
    public bool IsClothesTask;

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

/// <summary>The animations of makeover tasks. Each is a node with this name in the character's view.</summary>
public enum MakeoverTaskAnimationName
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
