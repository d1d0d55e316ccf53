namespace RibbonRoom;

/// <summary>A character on a stage, with her outfit, her mood and the animations of her tasks.</summary>
public sealed class AnimatedCharacterController : Component
{
    private const float PoseBlendSeconds = 0.3f;
    private const int PoseAnimationTrackIndex = 2;

    public Figure Figure = null!;
    public Node Shadow = null!;
    public Node TaskAnimationsParent = null!;

    private string? _currentPosture;

    public CharacterVisuals CharacterVisuals { get; set; } = null!;

    /// <summary>True from the moment when the character becomes happy until the camera zooms out.</summary>
    public bool HasBecomeHappyWithLastTask { get; set; }

    public bool IsHappy() => _currentPosture == Postures.Happy;

    public MakeoverTaskAnimation? FindTaskAnimation(MakeoverTaskAnimationName animationName) =>
        TaskAnimationsParent.FindDescendant(animationName.ToString())?.GetComponent<MakeoverTaskAnimation>();

    public void ShowOutfit(Outfit outfit, bool hasShadow)
    {
        var skins = outfit.GetSkinsForCharacter(CharacterVisuals);
        foreach (var skin in skins.Where(skin => !Figure.Data!.HasSkin(skin)))
            LogManager.LogWarning("ERROR! WRONG SKIN NAME: " + skin);
        Figure.SetSkins(skins);
        Shadow.SetActive(hasShadow);
    }

    public void SetPosture(string posture, bool isImmediate)
    {
        if (posture == _currentPosture)
            return;
        HasBecomeHappyWithLastTask |= posture == Postures.Happy && !isImmediate;
        _currentPosture = posture;
        Figure.PlayClip(CharacterVisuals.GetPostureClipName(posture), loop: true).PoseBlendSeconds = isImmediate ? 0 : PoseBlendSeconds;
    }

    /// <summary>Plays a pose on top of the character's mood and gestures, or ends it if the clip is null.</summary>
    public void PlayOrStopPose(string? clipName)
    {
        if (clipName != null)
            Figure.PlayClip(clipName, track: PoseAnimationTrackIndex, loop: true).PoseBlendSeconds = PoseBlendSeconds;
        else
            Figure.StopClipsOnTrack(PoseAnimationTrackIndex);
    }

    /// <summary>Plays a gesture on top of the character's mood, and then returns to the mood.</summary>
    public void PlayGesture(string clipName) => Figure.PlayClip(clipName, track: 1).EndReached += _ => Figure.StopClipsOnTrack(1);
}
