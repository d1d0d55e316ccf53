/*
 * Fills a plane's pictures and labels from a racer snapshot, then lets callers change the points
 * and the smoke. Initialize must run first, because ShownRacer is null until then. It shows the
 * last seen points, so the label starts at the old value and later ShowPoints calls can bring it
 * up to date. HidePoints fades the same group whose starting alpha Initialize sets.
 */
namespace RibbonRoom;

/// <summary>A plane with its pilot, name and points.</summary>
public sealed class AirRacePlaneView : Component
{
    private const float BaseArcDegreesOfNameText = 12;

    public Picture PlanePicture = null!;
    public Picture PilotPicture = null!;
    public Label NameText = null!;
    public Group PointsGroup = null!;
    public Label PointsText = null!;
    public Label RankText = null!;
    public Node SmokeParticles = null!;

    public RacerSnapshot ShownRacer { get; private set; } = null!;

    public void Initialize(RacerSnapshot racer)
    {
        ShownRacer = racer;
        PlanePicture.Sprite = Sprite.Get($"events/air/plane-{racer.ID}");
        // Keeps the sprite already on the picture when the racer has no face sprite.
        PilotPicture.Sprite = racer.FindFaceSprite() ?? PilotPicture.Sprite;
        NameText.Text = racer.DisplayName;
        RankText.Text = $"{racer.Rank}";
        NameText.ArcDegrees = GetArcDegreesOfNameText(racer.DisplayName.Length);
        ShowPoints(racer.LastSeenPoints);
        // A plane that stood on a chest platform before this move starts with its points hidden.
        PointsGroup.Alpha = racer.PlatformIndexBeforeMove < RacerPositionsInPopup.PlatformCountBeforeChests ? 1 : 0;
        SetSmokeVisible(false);
        AnimationPreset.GetByName("PlaneSway").StartAnimation(PlanePicture.Node).SetDelay(Rng.PickInRangeForVisualEffect(0, 1.5f));
    }

    /// <summary>Returns the angle of the arc in which the name is written around the propeller.</summary>
    private static float GetArcDegreesOfNameText(int nameLength)
    {
        const int ShortNameLength = 3,
            LongNameLength = 8;
        var extraLetterCount = Math.Clamp(nameLength, ShortNameLength, LongNameLength) - ShortNameLength;
        // Grows from 0.3 at three letters or fewer to 2 at eight or more, so the arc spans 3.6 to
        // 24 degrees. Five letters give 0.3 + 1.7 * 2 / 5 = 0.98, about 11.8 degrees.
        var bendFactor = 0.3f + 1.7f * extraLetterCount / (LongNameLength - ShortNameLength);
        return BaseArcDegreesOfNameText * bendFactor;
    }

    public void ShowPoints(float points) => PointsText.Text = NumberFormatter.Format((int)points);

    /// <summary>Hides the points of a plane that has passed the finish.</summary>
    public void HidePoints() => PointsGroup.Fade(0, 0.5f);

    public void SetSmokeVisible(bool isVisible) => SmokeParticles.SetActive(isVisible);
}
