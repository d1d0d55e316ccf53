namespace RibbonRoom;

/// <summary>A racer in the pool: its face, its rank and its points.</summary>
public sealed class PoolRacePinController : Component
{
    /// <summary>Where a won chest comes to rest.</summary>
    public const float Height = 216;

    public Picture Frame = null!;
    public Picture Face = null!;
    public Label RankText = null!;
    public Label PointText = null!;

    /// <summary>Only over the player.</summary>
    public Label YouText = null!;
    public DebugLayer DebugLayer = null!;

    private Node? _place;
    private Action<PoolRacePinController> _comeForwardAction = null!;

    public RacePin Racer { get; private set; } = null!;

    public bool IsJumping => _place == null;

    /// <summary>The bagel or chest, and the place on it, 0 for the best.</summary>
    public (int Platform, int Slot) CurrentPlatform { get; private set; }

    public void Initialize(RacePin racer, Node place, Action<PoolRacePinController> comeForwardAction)
    {
        (Racer, _place, _comeForwardAction) = (racer, place, comeForwardAction);
        CurrentPlatform = (racer.InitialPlatformIndex, racer.InitialTargetTransformIndex);
        Node.Name = racer.ID == 0 ? "Player Pin" : $"Pin {racer.ID}";
        YouText.Node.SetActive(racer.ID == 0);
        YouText.Text = racer.NameText;
        if (racer.ID == 0)
            Frame.Sprite = Sprite.Get("events/pool/pin-player");
        Face.Sprite = racer.GetFace() ?? Face.Sprite;
        PointText.Text = $"{racer.LastSeenProgress}";
        DebugLayer.Text.Text = $"{racer.Name} {racer.ID}";
        ShowRank();
        Stand();
    }

    public void OnComeForwardClicked() => _comeForwardAction(this);

    public void ShowRank() => RankText.Text = $"{Racer.Rank}";

    /// <summary>The points climb to where they are now.</summary>
    public void CountUp(float seconds) =>
        _ = Tween.Value(Racer.LastSeenProgress, Racer.Progress, seconds, points => PointText.Text = $"{(int)points}", Node);

    public async Task JumpTo(Node place, int platform, int slot, float seconds)
    {
        (_place, CurrentPlatform) = (null, (platform, slot));
        Node.MoveToFront();
        SoundRaiser.Raise(SoundController.Sounds.ChestMovement);
        await Node.Jump(place.WorldPosition, 1.1f, 1, seconds).Wait(Life);
        _place = place;
        _ = AnimationLoop.Named("Squash").StartAnim(Node);
    }

    protected override void LateUpdate() => Stand();

    /// <summary>It goes up and down with what it stands on.</summary>
    private void Stand()
    {
        if (_place is { IsDestroyed: false } place)
            Node.WorldPosition = place.WorldPosition;
    }
}
