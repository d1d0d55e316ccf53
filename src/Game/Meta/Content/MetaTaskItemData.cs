namespace RibbonRoom;

/// <summary>The authored side of a makeover task: what it takes off, what it puts on and what it lets the player choose.</summary>
public partial class MetaTaskItemData
{
    public int Level;
    public int TaskNo;
    public Sprite? TaskImage;
    public bool IsOptionalTask;
    public CharacterAnimationName Animation;

    /// <summary>From the start of the animation to the change of skins; below 0 they change at its end.</summary>
    public int AnimationSkinRemovalTimeMs;
    public List<string> AnimationSkinListRemoval = [];
    public List<string> AnimationSkinListAddition = [];
    public List<string> OptionSkinListPreRemoval = [];
    public List<string> OptionSkinsAdditionOption0 = [];
    public List<string> OptionSkinsAdditionOption1 = [];
    public List<string> OptionSkinsAdditionOption2 = [];

    /// <summary>The piece of the character that an option's button shows, with the option on her.</summary>
    public Rect OptionCrop;
    public bool IsClothes;

    public int OptionCount =>
        OptionSkinsAdditionOption2.Count > 0 ? 3
        : OptionSkinsAdditionOption1.Count > 0 ? 2
        : IsOptionalTask ? 1
        : 0;

    public IEnumerable<string> SkinsRemoved => AnimationSkinListRemoval.Concat(OptionSkinListPreRemoval);

    public IEnumerable<string> SkinsAdded(int option) => AnimationSkinListAddition.Concat(IsOptionalTask ? Option(option) : []);

    public List<string> Option(int index) =>
        index switch
        {
            0 => OptionSkinsAdditionOption0,
            1 => OptionSkinsAdditionOption1,
            _ => OptionSkinsAdditionOption2,
        };

    public List<string> OtherOptions(int index) => [.. Enumerable.Range(0, 3).Where(other => other != index).SelectMany(Option)];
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
