namespace VevazAzovaz.TimedFeatures;

/// <summary>The kind of popup that shows the album of items; the screens ask whether one is open.</summary>
public abstract class ItemCollectionPopup : BasePopup;
