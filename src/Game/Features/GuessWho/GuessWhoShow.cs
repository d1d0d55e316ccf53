namespace VevazAzovaz.RecurringEvents;

/// <summary>The chest jumps out of its popup into the show.</summary>
/// <param name="From">Where it stood, in the world.</param>
/// <param name="Opened">The popup makes the next wall behind the show.</param>
public sealed record GuessWhoLook(Vector2 From, Action Opened) : RewardsLook
{
    public override MainRewardsShowAreaAnimationBase CreateBehavior(RewardsShowAreaView view, RuntimeData request) =>
        new GuessWhoAnimationBehavior(view, request, this);
}

public sealed class GuessWhoAnimationBehavior(RewardsShowAreaView view, RuntimeData request, GuessWhoLook look)
    : SpineAnimationBehavior(view, request)
{
    private const float JumpSeconds = 0.55f;

    public override Task PlaySecondTapAnimation()
    {
        look.Opened();
        return base.PlaySecondTapAnimation();
    }

    protected override async Task PlayFirstTapAnimation()
    {
        PlayHeader();
        Chest.Data = FigureData.Get(look.Figure!);
        Chest.Node.SetActive(true);
        Chest.Play("IDLE", loop: true);
        var (place, size) = (Chest.Node.WorldPosition, Chest.Node.Scale);
        Chest.Node.WorldPosition = look.From;
        Chest.Node.Scale = size * 0.3f;
        _ = Chest.Node.ScaleTo(size, JumpSeconds).With(Ease.OutBack);
        SoundHapticRaiser.Raise(SoundController.Sounds.ChestAppearance);
        await Chest.Node.Jump(place, 1.2f, 1, JumpSeconds).Wait(View.Life);
        Prompt(View.TapText);
    }
}
