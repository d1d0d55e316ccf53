namespace VevazAzovaz.Board;

public partial class BoosterItemController;
