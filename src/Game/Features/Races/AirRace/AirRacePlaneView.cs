namespace RibbonRoom;

/// <summary>A plane with its pilot, her name and her points.</summary>
public sealed class AirRacePlaneView : Component
{
    private const float NameArc = 12;

    public Picture Plane = null!;
    public Picture Face = null!;
    public Label NameText = null!;
    public Group Points = null!;
    public Label ProgressText = null!;
    public Label RankText = null!;
    public Node SmokeParticles = null!;

    public RacePin PlaneInfo { get; private set; } = null!;

    public void Initialize(RacePin racer)
    {
        PlaneInfo = racer;
        Plane.Sprite = Sprite.Get($"events/air/plane-{racer.ID}");
        Face.Sprite = racer.GetFace() ?? Face.Sprite;
        (NameText.Text, RankText.Text) = (racer.NameText, $"{racer.Rank}");
        // A longer name bends further round the propeller.
        NameText.Arc = NameArc * (0.3f + 1.7f * (Math.Clamp(racer.NameText.Length, 3, 8) - 3) / 5);
        ShowPoints(racer.LastSeenProgress);
        Points.Alpha = racer.InitialPlatformIndex < RaceViewInfo.BagelCount ? 1 : 0;
        SetSmoke(false);
        AnimationLoop.Named("PlaneSway").StartAnim(Plane.Node).Delay(Rng.Cosmetic(0, 1.5f));
    }

    public void ShowPoints(float points) => ProgressText.Text = $"{(int)points}";

    /// <summary>Behind the finish only the rank counts.</summary>
    public void HidePoints() => Points.Fade(0, 0.5f);

    public void SetSmoke(bool isFlying) => SmokeParticles.SetActive(isFlying);
}
