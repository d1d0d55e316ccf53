namespace VevazAzovaz.Popups;

/// <summary>Turns game events into popups. Each kind adds its receivers in its file in <c>Kinds/</c>.</summary>
public sealed partial class PopupManagerRouter : BaseSubscriber;
