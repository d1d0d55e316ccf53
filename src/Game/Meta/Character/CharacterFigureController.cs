namespace RibbonRoom;

/// <summary>One character on a stage: her outfit, her mood and the little shows that go with her tasks.</summary>
public sealed class CharacterFigureController : Component
{
    private const float MoodTransitionSeconds = 0.3f;
    private const int PoseAnimationTrack = 2;

    public Figure Figure = null!;
    public Node Shadow = null!;
    public Node TaskAnimationParent = null!;

    private string? _currentPosture;

    public MetaCharacterData CharacterData { get; set; } = null!;

    /// <summary>Raised by the change of mood, lowered by whoever has passed it on.</summary>
    public bool HasJustBecomeHappy { get; set; }

    public bool IsHappy() => _currentPosture == Postures.Happy;

    public MakeoverTaskAnimation? FindTaskAnimation(CharacterAnimationName name) =>
        TaskAnimationParent.FindDescendant(name.ToString())?.GetComponent<MakeoverTaskAnimation>();

    public void ShowOutfit(Outfit outfit, bool hasShadow)
    {
        var skins = outfit.GetSkinsOf(CharacterData);
        foreach (var skin in skins.Where(skin => !Figure.Data!.HasSkin(skin)))
            LogManager.LogWarning("ERROR! WRONG SKIN NAME: " + skin);
        Figure.SetSkins(skins);
        Shadow.SetActive(hasShadow);
    }

    public void SetPosture(string posture, bool isImmediate)
    {
        if (posture == _currentPosture)
            return;
        HasJustBecomeHappy |= posture == Postures.Happy && !isImmediate;
        _currentPosture = posture;
        Figure.PlayClip(CharacterData.GetPostureAnimation(posture), loop: true).MixDuration = isImmediate ? 0 : MoodTransitionSeconds;
    }

    /// <summary>A pose over her mood and gestures, until it is none.</summary>
    public void SetPoseClip(string? clipName)
    {
        if (clipName != null)
            Figure.PlayClip(clipName, track: PoseAnimationTrack, loop: true).MixDuration = MoodTransitionSeconds;
        else
            Figure.ClearTrack(PoseAnimationTrack);
    }

    /// <summary>A gesture over her mood, to which she then returns.</summary>
    public void PlayGesture(string clipName) => Figure.PlayClip(clipName, track: 1).Completed += _ => Figure.ClearTrack(1);
}
