namespace RibbonRoom;

/// <summary>A bagel that floats in the pool, with room for everybody.</summary>
public sealed class PoolRaceBagel : Component
{
    public Node Bagel = null!;
    public Picture Ripple = null!;

    /// <summary>From the left to the right.</summary>
    public List<Node> PinTargetTransforms = [];

    /// <summary>The first stands in the middle, the next ones in turn to its left and right.</summary>
    public Node PlaceOf(int place)
    {
        var middle = PinTargetTransforms.Count / 2;
        var aside = (place + 1) / 2;
        return PinTargetTransforms[place % 2 == 1 ? middle - aside : middle + aside];
    }

    /// <summary>No two bob in step.</summary>
    public void Float()
    {
        AnimationLoop.Named("PoolBob").StartAnim(Node).Delay(Rng.Cosmetic(0, 1.8f));
        AnimationLoop.Named("PoolRipple").StartAnim(Ripple.Node, Ripple).Delay(Rng.Cosmetic(0, 2.4f));
    }

    public void LandingAnimation()
    {
        // It tilts to and fro from where it lies, and the last swimmer may have tilted it just now.
        Bagel.KillTweens();
        Bagel.Rotation = 0;
        AnimationLoop.Named("PoolLanding").StartAnim(Bagel);
        Effects.Play("PoolSplash", Node.WorldPosition);
        SoundRaiser.Raise(SoundController.Sounds.BoardItemBubblePop);
    }
}
