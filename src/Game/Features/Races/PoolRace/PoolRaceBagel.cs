namespace RibbonRoom;

/// <summary>A bagel that floats in the pool, with room for everybody.</summary>
public sealed class PoolRaceBagel : Component
{
    public Node BagelNode = null!;
    public Picture RipplePicture = null!;

    /// <summary>From the left to the right.</summary>
    public List<Node> RacerPositions = [];

    /// <summary>The first stands in the middle, the next ones in turn to its left and right.</summary>
    public Node GetRacerPosition(int slot)
    {
        var middle = RacerPositions.Count / 2;
        var aside = (slot + 1) / 2;
        return RacerPositions[slot % 2 == 1 ? middle - aside : middle + aside];
    }

    /// <summary>No two bob in step.</summary>
    public void StartFloating()
    {
        AnimationLoop.Named("PoolBob").StartAnimation(Node).SetDelay(Rng.PickCosmeticInRange(0, 1.8f));
        AnimationLoop.Named("PoolRipple").StartAnimation(RipplePicture.Node, RipplePicture).SetDelay(Rng.PickCosmeticInRange(0, 2.4f));
    }

    public void PlayLandingAnimation()
    {
        // It tilts to and fro from where it lies, and the last swimmer may have tilted it just now.
        BagelNode.KillTweens();
        BagelNode.Rotation = 0;
        AnimationLoop.Named("PoolLanding").StartAnimation(BagelNode);
        Effects.Play("PoolSplash", Node.WorldPosition);
        SoundEffects.Play(SoundController.Sounds.BoardItemBubblePop);
    }
}
