namespace VevazAzovaz.Shop;

/// <summary>A paid step of the endless trail, which says what is in it.</summary>
public sealed class ShopEndlessPackage : ShopBasePackage
{
    public override PackageContents Contents
    {
        get
        {
            List<IReward> parts = Step is { } step ? [.. SeasonRewards.PartsOf(step)] : [];
            return new(AmountOf(CollectableType.Gem), AmountOf(CollectableType.Energy))
            {
                UnlimitedEnergyLevel = Step?.UnlimitedEnergy?.Level ?? 0,
                Boosters =
                [
                    .. parts
                        .OfType<GameBoosterReward>()
                        .Select(booster => new BundleBoosterExtra { BoosterID = booster.Id, Amount = booster.Quantity }),
                ],
                Items =
                [
                    .. parts
                        .OfType<GameItemReward>()
                        .Select(item => (Kind: item.ToItemInfo(), item.Quantity))
                        .Select(item => new BundleItemExtra
                        {
                            SetID = item.Kind.SetID,
                            LevelID = item.Kind.Level,
                            Amount = item.Quantity,
                        }),
                ],
            };

            int AmountOf(CollectableType type) =>
                parts.OfType<GameCollectableReward>().Where(currency => currency.Id == (int)type).Sum(currency => currency.Quantity);
        }
    }

    public override bool IsGrantable => Step != null;

    private EndlessTreasureOfferData? Step => EndlessTreasureOfferHandler.Current?.FindStep(ID);

    public override void Book(BoardEntity player) => EndlessTreasureOfferHandler.Current!.Book(ID);
}
