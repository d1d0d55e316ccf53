namespace RibbonRoom;

/// <summary>A floating bagel, with a place for each racer.</summary>
public sealed class PoolRacePlatform : Component
{
    public Node PlatformNode = null!;
    public Picture RipplePicture = null!;

    /// <summary>The places where racers stand on the bagel, from left to right.</summary>
    public List<Node> RacerPositions = [];

    /// <summary>Returns the place for a slot. Slot 0 is in the middle, and the next slots are alternately left and right.</summary>
    public Node GetNodeToStandOn(int slot)
    {
        var middle = RacerPositions.Count / 2;
        var aside = (slot + 1) / 2;
        return RacerPositions[slot % 2 == 1 ? middle - aside : middle + aside];
    }

    /// <summary>Starts the animations with random delays.</summary>
    public void StartFloating()
    {
        AnimationPreset.GetByName("PoolBob").StartAnimation(Node).SetDelay(Rng.PickInRangeForVisualEffect(0, 1.8f));
        AnimationPreset
            .GetByName("PoolRipple")
            .StartAnimation(RipplePicture.Node, RipplePicture)
            .SetDelay(Rng.PickInRangeForVisualEffect(0, 2.4f));
    }

    public void PlayLandingAnimation()
    {
        // Stops the animation of a previous racer's landing, which may still be tilting the bagel.
        PlatformNode.KillTweens();
        PlatformNode.Rotation = 0;
        AnimationPreset.GetByName("PoolLanding").StartAnimation(PlatformNode);
        VisualEffects.Play("PoolSplash", Node.WorldPosition);
        SoundEffects.Play(SoundController.Sounds.BoardItemBubblePop);
    }
}
