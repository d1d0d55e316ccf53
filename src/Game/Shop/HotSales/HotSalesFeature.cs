namespace VevazAzovaz.TimedFeatures;

/// <summary>Items for sale that suit the coming tasks.</summary>
public sealed class HotSalesFeature : GameFeature
{
    public override void Start(MasterFeatureHandler features, BoardEntity player)
    {
        if (VeskClient.GetFeatureValue<VeskHotSalesConfig>(Features.KeyHotSalesConfig)?.GetValue() is { } sales)
            features.StartHandler(new HotSalesHandler(sales, player), sales.Disable);
    }
}
