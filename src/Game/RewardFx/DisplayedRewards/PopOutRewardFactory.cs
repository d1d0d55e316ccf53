namespace RibbonRoom;

/// <summary>
/// Creates the views of displayed rewards. One after the other, they pop out of the same point and move to their positions.
/// </summary>
public sealed class PopOutRewardFactory(RewardAnimationConfig animationData, LayoutForManyRewards layoutForMany)
{
    private const float OvershootDistance = 0.25f,
        UnlimitedEnergyOvershootDistance = 0.5f;

    /// <summary>With more rewards, there is no room for names between the pictures.</summary>
    private const int MaxRewardsWithNames = 6;

    /// <param name="getPosition">
    /// Returns the world position of a reward, from the number of rewards and its own number, counted from 1.
    /// </param>
    /// <returns>The nodes of the rewards, in the order of their arrival.</returns>
    public List<Node> CreateRewardNodes(
        Node parent,
        IReadOnlyList<RewardEntry> rewards,
        RewardDisplayOptions options,
        Func<int, int, Vector2> getPosition,
        float delaySeconds = 0
    )
    {
        var sizes = animationData.AnimatedEpisodeCreationData;
        bool needsGrid = layoutForMany.IsNeededFor(rewards);
        float scale = options.Scale * sizes.GetScaleForRewardCount(rewards.Count) * (needsGrid ? layoutForMany.Scale : 1);
        string? glow = needsGrid ? null : animationData.ParticleItems.GetValueOrDefault(options.Glow);

        List<Node> created = [];
        foreach (var (index, reward) in rewards.Index())
        {
            var view = ViewFactory.Create<PopOutReward>(nameof(PopOutReward), parent);
            created.Add(view.Node);
            view.Node.AnchoredPosition = options.StartPosition;
            view.ShowReward(reward, sizes.GetRewardImageScale(reward));
            float overshoot = reward.Kind == RewardKind.UnlimitedEnergy ? UnlimitedEnergyOvershootDistance : OvershootDistance;
            view.PlayPopOutAnimation(getPosition(rewards.Count, index + 1), overshoot, scale, delaySeconds, glow);
            delaySeconds += animationData.EpisodeRewardSortingInterval;
        }
        if (created is [var onlyReward])
            onlyReward.GetComponent<PopOutReward>()!.ShowName();
        else if (created.Count <= MaxRewardsWithNames)
            created.ForEach(reward => reward.GetComponent<PopOutReward>()!.ShowNameOfNewItem());
        return created;
    }
}
