namespace RibbonRoom;

/// <summary>A racer in the pool, with face, rank and points.</summary>
public sealed class PoolRacerView : Component
{
    /// <summary>How high a won chest floats above the racer who has won it.</summary>
    public const float WonChestOffsetY = 216;

    public Picture FramePicture = null!;
    public Picture PortraitPicture = null!;
    public Label RankText = null!;
    public Label PointsText = null!;

    /// <summary>The name above the player. Rivals have no name above them.</summary>
    public Label PlayerNameText = null!;
    public DebugOnlyText DebugText = null!;

    private Node? _nodeUnderRacer;
    private Action<PoolRacerView> _onClicked = null!;

    public RacerSnapshot ShownRacer { get; private set; } = null!;

    public bool IsJumping => _nodeUnderRacer == null;

    /// <summary>The platform (a bagel or chest) and the slot on it, 0 for the best racer there.</summary>
    public (int Platform, int Slot) PlatformAndSlot { get; private set; }

    public void Initialize(RacerSnapshot racer, Node startNode, Action<PoolRacerView> onClicked)
    {
        ShownRacer = racer;
        _nodeUnderRacer = startNode;
        _onClicked = onClicked;
        PlatformAndSlot = (racer.PlatformIndexBeforeMove, racer.PlatformSlotBeforeMove);
        var isPlayer = racer.ID == 0;
        Node.Name = isPlayer ? "Player Pin" : $"Pin {racer.ID}";
        PlayerNameText.Node.SetActive(isPlayer);
        PlayerNameText.Text = racer.DisplayName;
        if (isPlayer)
            FramePicture.Sprite = Sprite.Get("events/pool/pin-player");
        PortraitPicture.Sprite = racer.FindFaceSprite() ?? PortraitPicture.Sprite;
        PointsText.Text = NumberFormatter.Format(racer.LastSeenPoints);
        DebugText.Text.Text = $"{racer.Appearance} {racer.ID}";
        ShowRank();
        FollowNodeUnderRacer();
    }

    public void OnClicked() => _onClicked(this);

    public void ShowRank() => RankText.Text = $"{ShownRacer.Rank}";

    /// <summary>Animates the points from the last seen progress to the current one.</summary>
    public void CountUpPoints(float seconds) =>
        _ = Tween.AnimateValue(
            ShownRacer.LastSeenPoints,
            ShownRacer.Points,
            seconds,
            points => PointsText.Text = NumberFormatter.Format((int)points),
            Node
        );

    public async Task JumpToNode(Node node, int platform, int slot, float seconds)
    {
        _nodeUnderRacer = null;
        PlatformAndSlot = (platform, slot);
        Node.MoveToFront();
        SoundEffects.Play(SoundController.Sounds.ChestMovement);
        await Node.Jump(node.WorldPosition, 1.1f, 1, seconds).WaitForEnd(DestroyToken);
        _nodeUnderRacer = node;
        _ = AnimationPreset.GetByName("Squash").StartAnimation(Node);
    }

    protected override void LateUpdate() => FollowNodeUnderRacer();

    /// <summary>Moves the racer together with the floating bagel that it stands on.</summary>
    private void FollowNodeUnderRacer()
    {
        if (_nodeUnderRacer is { IsDestroyed: false } node)
            Node.WorldPosition = node.WorldPosition;
    }
}
