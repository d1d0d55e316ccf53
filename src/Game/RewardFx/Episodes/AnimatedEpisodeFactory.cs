namespace RibbonRoom;

/// <summary>Makes the rewards of an episode pop out of one point, one after the other, each to its place in a layout.</summary>
public sealed class AnimatedEpisodeFactory(AnimationData animationData, TooMuchRewardParameters tooMuch)
{
    private const float Overshoot = 0.25f,
        UnlimitedEnergyOvershoot = 0.5f;

    /// <param name="place">The world position of a reward, from the number of rewards and its own number counted from 1.</param>
    /// <returns>The rewards' objects, in the order of their arrival.</returns>
    public List<Node> Animate(Node area, IReadOnlyList<RewardEntry> rewards, EpisodeUIInfo look, Func<int, int, Vector2> place, float delay = 0)
    {
        var sizes = animationData.AnimatedEpisodeCreationData;
        bool crowded = tooMuch.IsTooMuchReward(rewards);
        float scale = look.Scale * sizes.GetScaleFactorAccQuantity(rewards.Count) * (crowded ? tooMuch.Scale : 1);
        string? glow = crowded ? null : animationData.ParticleItems.GetValueOrDefault(look.ParticleLabel);

        List<Node> created = [];
        foreach (var prize in rewards)
        {
            var reward = Views.Create<AnimatedEpisodeReward>(nameof(AnimatedEpisodeReward), area);
            created.Add(reward.Node);
            reward.Node.AnchoredPosition = look.CenterPosition;
            reward.Show(prize, sizes.GetScale(prize));
            float overshoot = prize.Kind == GameRewardType.UnlimitedEnergy ? UnlimitedEnergyOvershoot : Overshoot;
            reward.PopOut(place(rewards.Count, created.Count), overshoot, scale, delay, glow);
            delay += animationData.EpisodeRewardSortingInterval;
        }
        if (created is [var alone])
            alone.Get<AnimatedEpisodeReward>()!.ShowName();

        return created;
    }
}
