namespace RibbonRoom;

/// <summary>One character on a stage: her outfit, her mood and the little shows that go with her tasks.</summary>
public sealed class CharacterItemController : Component
{
    private const float MoodMixSeconds = 0.3f;
    private const int PoseTrack = 2;

    public Figure SkeletonGraphic = null!;
    public Node Shadow = null!;
    public Node Animations = null!;

    private string? _lastPosture;

    public MetaCharacterData CharacterData { get; set; } = null!;

    /// <summary>Raised by the change of mood, lowered by whoever has passed it on.</summary>
    public bool ChangedToHappy { get; set; }

    public bool IsHappy() => _lastPosture == Postures.Happy;

    public TaskAnimation? GetAnimation(CharacterAnimationName name) => Animations.Find(name.ToString())?.Get<TaskAnimation>();

    public void UpdateCharUI(Outfit outfit, bool withShadow)
    {
        var skins = outfit.On(CharacterData);
        foreach (var skin in skins.Where(skin => !SkeletonGraphic.Data!.HasSkin(skin)))
            LogManager.LogWarning("ERROR! WRONG SKIN NAME: " + skin);
        SkeletonGraphic.SetSkins(skins);
        Shadow.SetActive(withShadow);
    }

    public void UpdatePosture(string posture, bool atOnce)
    {
        if (posture == _lastPosture)
            return;
        ChangedToHappy |= posture == Postures.Happy && !atOnce;
        _lastPosture = posture;
        SkeletonGraphic.Play(CharacterData.GetPostureAnimation(posture), loop: true).MixDuration = atOnce ? 0 : MoodMixSeconds;
    }

    /// <summary>A pose over her mood and gestures, until it is none.</summary>
    public void Hold(string? clip)
    {
        if (clip != null)
            SkeletonGraphic.Play(clip, track: PoseTrack, loop: true).MixDuration = MoodMixSeconds;
        else
            SkeletonGraphic.Clear(PoseTrack);
    }

    /// <summary>A gesture over her mood, to which she then returns.</summary>
    public void React(string clip) => SkeletonGraphic.Play(clip, track: 1).Completed += _ => SkeletonGraphic.Clear(1);
}
